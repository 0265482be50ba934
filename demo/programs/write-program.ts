/*
 * Turns both versions of a program into rows and applies the difference table by table, all within
 * one `together` call.
 */
import { isDeepStrictEqual } from 'node:util';
import {
  type AdoptedProgram,
  materializeProgramRows,
  PROGRAM_TABLES,
} from '@shared/programs/program-rows';
import type { Database } from '../tables/database';

/** Writes a program as ordinary rows. Given its earlier version, only what differs is touched. */
export function writeProgram(
  database: Database,
  program: AdoptedProgram,
  earlier?: AdoptedProgram,
) {
  const rows = materializeProgramRows(program);
  const before = earlier && materializeProgramRows(earlier);
  database.together(() => {
    for (const table of PROGRAM_TABLES) {
      // Starts with the earlier rows and loses each one that still exists, so the remainder is
      // deleted. Without an earlier version it is empty and every row is written.
      const left = new Map(before?.[table].map((row) => [row.id, row]));
      for (const row of rows[table]) {
        if (!isDeepStrictEqual(left.get(row.id), row)) database.write(table, row);
        left.delete(row.id);
      }
      for (const id of left.keys()) database.delete(table, id);
    }
  });
}
