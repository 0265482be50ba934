import { RepetitionError } from '../../persistent-fetch';
import { SyncHttpError } from '../../sync-http-error';
import type { Chance } from './chance';
import type { WorldTime } from './world-time';

/** The ways in which a request can fail. */
const FATES = {
  arrives: 0,
  /** The server never receives it. */
  lost: 0,
  /** The server has acted on it, and the response is lost. */
  responseLost: 0,
  /** It reaches the server only after the caller has given up. */
  late: 0,
  /** It reaches the server a second time, some time later. */
  doubled: 0,
  /** The server has acted on it when the network changes, and its repetition fails at once. */
  interrupted: 0,
  unauthorized: 0,
  rateLimited: 0,
  serverFault: 0,
  /** A gateway refuses the whole request. */
  refused: 0,
};

export type Fate = keyof typeof FATES;
export type Weather = Readonly<Record<Fate, number>>;

export const FAIR: Weather = { ...FATES, arrives: 1 };

/** Every history has its own failure rates. */
export function drawWeather(chance: Chance): Weather {
  const weather = { ...FATES, arrives: 1 };
  for (const fate of Object.keys(FATES) as Fate[]) {
    if (fate !== 'arrives' && chance.happens(0.5)) weather[fate] = chance.next() * 0.4;
  }
  return weather;
}

const TIME_LIMIT_MS = 60_000;

const connectionFailure = (code: string): Error =>
  Object.assign(new TypeError('fetch failed'), { cause: Object.assign(new Error(code), { code }) });

const timeout = () => new DOMException('The operation was aborted due to timeout', 'TimeoutError');

/** Runs at the server; the result or the failure comes out where the response arrives. */
function outcomeOf<T>(serve: () => T): () => T | Promise<T> {
  try {
    const result = serve();
    return () => result;
  } catch (error) {
    return () => Promise.reject(error);
  }
}

/** One device's connection to the server. */
export class Network {
  online = true;
  weather: Weather = FAIR;

  constructor(
    private readonly time: WorldTime,
    private readonly chance: Chance,
  ) {}

  /** `serve` runs at the server; its response comes back, or what happened instead. */
  request<T>(serve: () => T): Promise<T> {
    if (!this.online) return Promise.reject(connectionFailure('ECONNREFUSED'));
    const fate = this.chance.weighted(this.weather);
    const there = this.chance.between(1, this.chance.happens(0.1) ? 5000 : 80);
    const back = this.chance.between(1, this.chance.happens(0.1) ? 5000 : 80);
    return new Promise((resolve, reject) => {
      const fail = (ms: number, error: Error) => this.time.after(ms, () => reject(error));
      const arriveUnheard = (ms: number) => this.time.after(ms, () => void outcomeOf(serve));
      switch (fate) {
        case 'lost':
          fail(TIME_LIMIT_MS, timeout());
          break;
        case 'late':
          arriveUnheard(TIME_LIMIT_MS + there);
          fail(TIME_LIMIT_MS, timeout());
          break;
        case 'responseLost':
          arriveUnheard(there);
          fail(there + back, connectionFailure('ECONNRESET'));
          break;
        case 'interrupted':
          arriveUnheard(there);
          fail(there + back, new RepetitionError(connectionFailure('ENOTFOUND')));
          break;
        case 'unauthorized':
          fail(there + back, new SyncHttpError('Unauthorized', 401));
          break;
        case 'rateLimited':
          fail(there + back, new SyncHttpError('Too many', 429, undefined, back * 100));
          break;
        case 'serverFault':
          if (this.chance.happens(0.5)) arriveUnheard(there);
          fail(there + back, new SyncHttpError('Fault', 503));
          break;
        case 'refused':
          fail(there + back, new SyncHttpError('Refused', 422));
          break;
        case 'doubled':
          arriveUnheard(there + this.chance.between(1, 200_000));
          this.deliver(there, back, serve, resolve);
          break;
        case 'arrives':
          this.deliver(there, back, serve, resolve);
      }
    });
  }

  private deliver<T>(
    there: number,
    back: number,
    serve: () => T,
    resolve: (result: T | Promise<T>) => void,
  ): void {
    this.time.after(there, () => {
      const result = outcomeOf(serve);
      this.time.after(back, () => resolve(result()));
    });
  }
}
