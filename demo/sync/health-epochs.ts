import { isRecord } from '@shared/guards';
import { type ConsentEpochs, epochOf, type HealthScope } from '@shared/health-consent';
import { HEALTH_CONSENT_MAP } from '@shared/metrics/catalogue';
import { badRequest } from '../http/refusal';
import { parseJson } from '../http/request';
import { type Mutation, MutationRefusal } from './mutation';

/** The epochs that a push says its data were entered under. */
export function readEpochs(header: string | undefined): ConsentEpochs {
  const epochs = header === undefined ? {} : parseJson(header);
  const counts = isRecord(epochs) && Object.entries(epochs).filter(isCount);
  if (!counts || counts.length < Object.keys(epochs).length) {
    throw badRequest('X-Health-Consent-Epochs must map scopes to whole numbers');
  }
  return Object.fromEntries(counts);
}

const isCount = (entry: [string, unknown]): entry is [string, number] =>
  Number.isSafeInteger(entry[1]);

/** The consent that a table's rows fall under whatever they hold. */
const SCOPES: Readonly<Record<string, HealthScope | undefined>> = {
  cycle_periods: 'reproductive',
  cycle_logs: 'reproductive',
  cycle_settings: 'reproductive',
  nutrition_entries: 'nutrition',
  external_workouts: 'activity',
  workout_routes: 'activity',
};

const scopeOf = ({ table, payload }: Mutation): HealthScope | undefined =>
  table === 'metric_entries' ? HEALTH_CONSENT_MAP[String(payload.metric_key)] : SCOPES[table];

/** How often each person has changed the consent for each kind of health data. */
export class HealthEpochs {
  readonly #byPerson: Map<string, ConsentEpochs>;

  constructor(state: Iterable<readonly [string, ConsentEpochs]> = []) {
    this.#byPerson = new Map(state);
  }

  get state(): readonly (readonly [string, ConsentEpochs])[] {
    return [...this.#byPerson];
  }

  of(userId: string): ConsentEpochs {
    return this.#byPerson.get(userId) ?? {};
  }

  raise(userId: string, scope: HealthScope): void {
    const epochs = this.of(userId);
    this.#byPerson.set(userId, { ...epochs, [scope]: epochOf(epochs, scope) + 1 });
  }

  /** Refuses a person's own health data that were entered under a consent since changed. */
  check(userId: string, mutation: Mutation, entered: ConsentEpochs): void {
    const scope = mutation.payload.user_id === userId ? scopeOf(mutation) : undefined;
    if (!scope || epochOf(entered, scope) >= epochOf(this.of(userId), scope)) return;
    throw new MutationRefusal(
      'health_consent_epoch_changed',
      `The consent for ${scope} has changed since this was entered`,
    );
  }
}
