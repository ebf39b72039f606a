namespace Quorvel.Client;

/// <summary>The world's cities and countries, from the tables that every client holds.</summary>
public partial class DataEngine
{
    /// <summary>Cities by id, the cities of a country, its capital, and the country of a capital.</summary>
    public XSONObject cityData, countryCityMap, countryCapitalMap, capitalCountryMap;

    /// <summary>Takes the tables over as soon as all of them have been read. Returns false until then.</summary>
    private bool takeGeography()
    {
        if (!fio.checkFileLoading()) return false;
        timeTrace("本地文件载入XSON数据已完成");
        if (allowDebug) xDebug.Log(" city数据已缓存，设置指针 --- ");
        cityData = table("citiesHash");
        countryCityMap = table("countryCityMap");
        countryCapitalMap = table("countryCapitalMap");
        capitalCountryMap = XSONObject.obj;
        foreach (var country in countryCapitalMap.keys) capitalCountryMap.SetField(countryCapitalMap[country].str, country);
        (u.countryData, u.countryArray) = (table("countriesHash"), table("countriesArray"));
        Run(buildCityCache());
        fileLoaded = true;
        if (allowDebug) xDebug.Log(" buildCityCache yield 返回 city数据本地载入完毕 --- ");
        return true;

        static XSONObject table(string name) => (XSONObject)FileIO.hashTable[name + "XSON"];
    }
}
