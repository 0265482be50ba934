/*
 * Checks that a theme or language chosen in one window reaches the others, that an invalid
 * language changes nothing, and that the language is written to disk. The handlers are registered
 * on a new desktop before each test, so windows, messages and stored settings don't carry over.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { installDesktop } from '@main/platform/current';
import { createStandInDesktop, type StandInDesktop } from '@main/platform/testing/stand-in-desktop';
import { captureLog } from '@main/testing/captured-log';
import { temporaryFolder } from '@main/testing/temporary-folder';
import { afterAll, beforeEach, describe, expect, it } from 'vitest';
import { AppearanceIpcHandler } from './appearance.handler';

let desktop: StandInDesktop;
const log = captureLog();

afterAll(() => log.release());

beforeEach(() => {
  desktop = createStandInDesktop();
  // An own folder for each test, set before the handlers are registered, keeps a language saved by
  // one test out of the next.
  desktop.app.userData = temporaryFolder();
  installDesktop(desktop);
  new AppearanceIpcHandler().registerHandlers();
});

describe('settings shared by all windows', () => {
  it('sends a new theme to every window but the one that chose it', async () => {
    const [chooser, other] = [desktop.windows.add(), desktop.windows.add()];
    await desktop.requests.invokeFrom(chooser, 'window:setTheme', 'light');
    expect(other.page.received('theme:changed')).toEqual(['light']);
    // Tells apart "all windows" from "all the others": a plain broadcast would fail here.
    expect(chooser.page.received('theme:changed')).toEqual([]);
    expect(await desktop.requests.invoke('window:getTheme')).toEqual({
      success: true,
      data: { theme: 'light' },
    });
  });

  it('switches the language of all windows, and rejects an invalid one', async () => {
    const window = desktop.windows.add();
    desktop.requests.tell('set-language', 'en');
    // Is not one of the known languages, so the schema stops it. The list below then holds "en"
    // once and nothing after it.
    desktop.requests.tell('set-language', '<script>');
    // Nothing is awaited after the two messages, so this also requires that the switch takes
    // effect synchronously.
    expect(window.page.received('language-changed')).toEqual(['en']);
    expect(await desktop.requests.invoke('get-language')).toBe('en');
    // The next start begins with it, whoever has signed out meanwhile.
    expect(readFileSync(join(desktop.app.userData, 'language'), 'utf8')).toBe('en');
  });
});
