import { existsSync } from 'node:fs';
import { extname } from 'node:path';

/** "Plan 31.12.2026" and "Plan A.Vogt" have none yet. */
const ENDING = /\.([a-z][a-z\d]*|[A-Z][A-Z\d]*)$/;

/**
 * Whoever types another name seldom types its ending, without which no double click opens the file.
 * It gets the proposed one. `ask` has then asked about replacing another file than that.
 */
export async function askForFile(
  proposed: string,
  ask: (proposed: string) => Promise<string | null>,
): Promise<string | null> {
  const chosen = await ask(proposed);
  const ending = extname(proposed);
  if (!chosen || !ending || ENDING.test(chosen)) return chosen;
  const complete = chosen + ending;
  return existsSync(complete) ? askForFile(complete, ask) : complete;
}
