/*
 * Spies on the desktop's dialogs and openers, which answer at once and add to one counter, so that
 * comparing `timesUsed` before and after a press shows whether it reached outside.
 */
import { vi } from 'vitest';
import type { Workstation } from '../workstation';

/** Counts what a press opens outside the window, such as the system's dialogs, and opens none. */
export class OutsideWorld {
  timesUsed = 0;

  constructor({ app, page }: Workstation) {
    const { dialogs, outside } = app.desktop;
    Reflect.set(app.desktop.app.paths, 'downloads', app.desktop.app.userData);
    const use =
      <Result>(result: Result) =>
      async () => {
        this.timesUsed += 1;
        return result;
      };
    vi.spyOn(dialogs, 'open').mockImplementation(use(null));
    vi.spyOn(dialogs, 'save').mockImplementation(use(null));
    // Answers as if the user had cancelled. The index differs by message, so the counting function
    // is made anew for each call.
    vi.spyOn(dialogs, 'message').mockImplementation(({ cancelIndex }) => use(cancelIndex)());
    vi.spyOn(outside, 'openAddress').mockImplementation(use(undefined));
    vi.spyOn(outside, 'openFolder').mockImplementation(use(undefined));
    vi.spyOn(outside, 'openFile').mockImplementation(use(null));
    page.on('filechooser', use(undefined));
  }
}
