import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';

/** The files below a folder in which one of the texts can be read, as UTF-8 or UTF-16. */
export function filesContaining(folder: string, ...texts: readonly string[]): string[] {
  const needles = texts.flatMap((text) => [Buffer.from(text), Buffer.from(text, 'utf16le')]);
  return readdirSync(folder, { recursive: true, encoding: 'utf8' }).filter((name) => {
    try {
      const content = readFileSync(join(folder, name));
      return needles.some((needle) => content.includes(needle));
    } catch {
      // A folder, a socket, or a file that the running browser has just removed.
      return false;
    }
  });
}
