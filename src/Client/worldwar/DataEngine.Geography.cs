namespace Quorvel.Client;

/// <summary>The world's cities and countries, from the tables that every client holds.</summary>
public partial class DataEngine
{
    /// <summary>The cities by their ids, the cities of each country, the capital of each country, and the country of each capital.</summary>
    public XSONObject cityData, countryCityMap, countryCapitalMap, capitalCountryMap;

    /// <summary>Makes the tables available to the game as soon as all of them have been read. Returns false until then.</summary>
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
        cityCache = Run(buildCityCache());
        fileLoaded = true;
        if (allowDebug) xDebug.Log(" buildCityCache yield 返回 city数据本地载入完毕 --- ");
        return true;

        static XSONObject table(string name) => (XSONObject)FileIO.hashTable[name + "XSON"];
    }
}
