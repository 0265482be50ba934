/*
 * Guards health data against a consent that changed after they were entered. A count per person
 * and scope goes up with `raise`, and a push states the counts its data were entered under, which
 * `readEpochs` takes from a header. `check` compares the two and refuses a row whose stated count
 * lags behind.
 */
import { isRecord, type UnknownRecord } from '@shared/core/guards';
import { healthScopesForRow, personalHealthRow } from '@shared/health/health-scopes';
import { type ConsentEpochs, epochOf, type HealthScope } from '@shared/sdk/health-consent';
import { badRequest } from '../http/refusal';
import { parseJson } from '../http/request';
import { MutationRefusal } from './mutation';

/** The epochs that a push says its data were entered under. */
export function readEpochs(header: string | undefined): ConsentEpochs {
  const epochs = header === undefined ? {} : parseJson(header);
  const counts = isRecord(epochs) && Object.entries(epochs).filter(isCount);
  // An entry that fails `isCount` is missing from `counts`, so the shorter list gives it away: of
  // {a: 1, b: 1.5} one entry of two is left and the whole header is refused. No header, or {},
  // passes as no epochs.
  if (!counts || counts.length < Object.keys(epochs).length) {
    throw badRequest('X-Health-Consent-Epochs must map scopes to whole numbers');
  }
  return Object.fromEntries(counts);
}

const isCount = (entry: [string, unknown]): entry is [string, number] =>
  Number.isSafeInteger(entry[1]);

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
    // Stores a new object, so that epochs handed out earlier by `of` keep their numbers.
    this.#byPerson.set(userId, { ...epochs, [scope]: epochOf(epochs, scope) + 1 });
  }

  /** Refuses a person's own health data that were entered under a consent since changed. */
  check(userId: string, table: string, row: UnknownRecord, entered: ConsentEpochs): void {
    if (!personalHealthRow(table, row, userId)) return;
    const current = this.of(userId);
    // Looks for the first scope whose stated count is lower; an equal or higher one passes.
    const scope = healthScopesForRow(table, row).find(
      (scope) => epochOf(entered, scope) < epochOf(current, scope),
    );
    if (!scope) return;
    throw new MutationRefusal(
      'health_consent_epoch_changed',
      `The consent for ${scope} has changed since this was entered`,
    );
  }
}
