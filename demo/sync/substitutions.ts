import type { Database } from '../tables/database';
import { isCovering } from '../tables/relations';

/**
 * A substitution begins and ends by the clock, which writes no row. Writing it again then tells
 * everybody who follows the commits, as if the trainers had been assigned and taken off by hand.
 */
export function turnSubstitutions(database: Database): void {
  const now = database.clock.instant();
  const turned = database.find(
    'trainer_substitutions',
    (row) => isCovering(row, row.updated_at) !== isCovering(row, now),
  );
  for (const { id } of turned) database.write('trainer_substitutions', { id });
}
