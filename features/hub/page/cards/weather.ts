// The sky at a place that the user names. The only card that goes online, and only when it must.

import { currentLanguage, translate } from '#base/page/i18n.ts';
import { readStoredJson, writeStoredJson } from '#base/page/storage/index.ts';
import {
  forecastUrl,
  normalizePlaceQuery,
  type Place,
  parseCoordinates,
  pickPlace,
  placesUrl,
  readForecast,
  splitPlaceQuery,
  WEATHER_CACHE_MS,
  type WeatherReading,
  weatherKind,
} from '../../common/weather.ts';
import { createWidget } from './kit/create-widget.ts';
import { timeText } from './kit/formats.ts';
import { emptyState, statTile, subLine } from './kit/markup.ts';

/** A place is asked for once nobody types any more. */
const TYPING_MS = 600;
const TIMEOUT_MS = 10_000;

type Sky =
  | { reading: WeatherReading; query: string; now: number }
  | { failure: 'noPlace' | 'geoOffline' | 'unknownPlace' | 'offline'; query: string };

export const createWeather = createWidget<Sky>({
  start: (card, signal) => window.addEventListener('online', card.becomeOld, { signal }),
  async read(card, signal) {
    const { place, coords } = card.config();
    const query = (place || coords || '').trim();
    if (query === '') return { failure: 'noPlace', query };
    const q = normalizePlaceQuery(query);
    const stored = readStoredJson<WeatherReading | null>('DASHBOARD_WEATHER', null);
    const known = stored?.q === q && Number.isFinite(stored.tempC) ? stored : undefined;
    if (known && Date.now() - known.at < WEATHER_CACHE_MS) {
      return { reading: known, query, now: Date.now() };
    }
    await new Promise((resolve) => setTimeout(resolve, TYPING_MS));
    if (signal.aborted) return undefined;
    const spot = known ?? (await findPlace(query, signal));
    if (typeof spot === 'string') return { failure: spot, query };
    const forecast = readForecast(await ask(forecastUrl(spot), signal));
    if (signal.aborted) return undefined;
    const now = Date.now();
    if (!forecast) return known ? { reading: known, query, now } : { failure: 'offline', query };
    const { lat, lon } = spot;
    const reading = { q, lat, lon, place: spot.place, at: now, ...forecast };
    writeStoredJson('DASHBOARD_WEATHER', reading);
    return { reading, query, now };
  },
  draw(sky) {
    if ('failure' in sky) {
      return emptyState(translate(`dashgrid.w.weather.${sky.failure}`, { q: sky.query }));
    }
    const { reading, query, now } = sky;
    const degrees = `${Math.round(reading.tempC) + 0}°`; // adding nothing makes 0 of -0
    const time = timeText(new Date(reading.at));
    const isOld = now - reading.at >= WEATHER_CACHE_MS;
    const when = isOld ? translate('dashgrid.w.weather.at', { time }) : time;
    const kind = translate(`dashgrid.w.weather.kind.${weatherKind(reading.code)}`);
    return statTile(degrees, kind) + subLine(`${reading.place || query} · ${when}`);
  },
});

async function findPlace(
  query: string,
  signal: AbortSignal,
): Promise<Place | 'geoOffline' | 'unknownPlace'> {
  const coordinates = parseCoordinates(query);
  if (coordinates) return { ...coordinates, place: query };
  const { name, hints } = splitPlaceQuery(query);
  if (name === '') return 'unknownPlace';
  const answer = await ask(placesUrl(name, currentLanguage()), signal);
  return answer === undefined ? 'geoOffline' : (pickPlace(answer, hints) ?? 'unknownPlace');
}

/** Undefined when there is no answer that could be read. */
async function ask(url: string, signal: AbortSignal): Promise<unknown> {
  try {
    const limit = AbortSignal.any([signal, AbortSignal.timeout(TIMEOUT_MS)]);
    const answer = await fetch(url, { signal: limit, credentials: 'omit' });
    return answer.ok ? await answer.json() : undefined;
  } catch {
    return undefined;
  }
}
