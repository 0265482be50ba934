import { format } from 'node:util';
import { beforeAll, vi } from 'vitest';
import type { Workstation } from '../workstation';

/** Collects the error lines of the page and of the main process. Call it outside the tests. */
export function followErrors(
  user: Workstation,
  isExpected: (line: string) => boolean = () => false,
): string[] {
  const errors: string[] = [];
  const log = (line: string) => {
    if (!isExpected(line)) errors.push(line);
  };
  // The main process runs in this one, and its error lines go to the console.
  vi.spyOn(console, 'error').mockImplementation((...line) => log(format(...line)));
  beforeAll(() => {
    // An error boundary logs what it catches, so this sees those too.
    user.page.on('console', (line) => {
      if (line.type() === 'error') log(line.text());
    });
  });
  return errors;
}
