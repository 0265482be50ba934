import { type GroupEngagement, parseMuscleEngagements } from '@shared/analytics/muscle-engagements';
import type { MirrorReader } from '../persistence/reader/mirror-reader';
import { staffIdsOf } from './staff-ids';

export interface CatalogExercise {
  readonly name: string | null;
  readonly engagements: readonly GroupEngagement[];
}

/**
 * What all clients share, read once for a job however many clients it covers. It keeps only the
 * few fields that analytics use, and forgets them when the catalogue changes.
 */
export class CatalogReadSession {
  readonly #exercises = new Map<string, CatalogExercise>();
  readonly #staff = new Map<string, ReadonlySet<string>>();
  #revision: string | null = null;

  constructor(
    private readonly reader: MirrorReader,
    readonly revision: () => string,
  ) {}

  /** Includes deleted exercises, which past sessions still name. */
  exercises(ids: readonly string[]): Map<string, CatalogExercise> {
    this.#dropIfStale();
    const missing = ids.filter((id) => !this.#exercises.has(id));
    const rows = missing.length
      ? this.reader.byIds('exercises', missing, { includeDeleted: true })
      : null;
    return new Map(
      ids.map((id) => {
        const row = rows?.get(id);
        const exercise = this.#exercises.get(id) ?? {
          name: row?.name ?? null,
          engagements: parseMuscleEngagements(row?.j_muscle_engagements),
        };
        this.#exercises.set(id, exercise);
        return [id, exercise];
      }),
    );
  }

  staffIds(companyId: string): ReadonlySet<string> {
    this.#dropIfStale();
    const staff = this.#staff.get(companyId) ?? new Set(staffIdsOf(this.reader, companyId));
    this.#staff.set(companyId, staff);
    return staff;
  }

  #dropIfStale(): void {
    const revision = this.revision();
    if (revision === this.#revision) return;
    this.#revision = revision;
    this.#exercises.clear();
    this.#staff.clear();
  }
}
