import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { type Browser, type BrowserContext, chromium } from 'playwright-core';
import { evidence } from './evidence';

export interface WindowUser {
  /** `pages()` are the application's windows. */
  readonly context: BrowserContext;
  /** Disconnects from the windows without closing them. */
  readonly browser: Browser;
}

/** Only a hang reaches it: other files compete for the machine. */
const PATIENCE_MS = 60_000;

/** Uses the application's real windows as a person would. */
export async function connectToWindows(userData: string): Promise<WindowUser> {
  const [port] = (await readFile(join(userData, 'browser/DevToolsActivePort'), 'utf8')).split('\n');
  const browser = await chromium.connectOverCDP(`http://127.0.0.1:${port}`);
  const [context] = browser.contexts();
  if (!context) throw new Error('The browser shows no windows');
  context.setDefaultTimeout(PATIENCE_MS);
  evidence.windows.add(context);
  browser.on('disconnected', () => evidence.windows.delete(context));
  return { browser, context };
}
