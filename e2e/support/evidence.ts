// What a failing test tells in words, since CI keeps no pictures.
import { inspect } from 'node:util';
import type { BrowserContext, Page } from 'playwright-core';
import type { Journal } from '../../demo/http/journal';
import type { LogRecord } from '../../src/main/logger';

const LINES_KEPT = 30;
const LINE_LENGTH = 300;
const TEXT_LENGTH = 1500;
const PAGE_WAIT_MS = 5000;
const TITLE = 'What the application showed:';

const lines: string[] = [];
/** Filled by those who open them. */
export const evidence = {
  windows: new Set<BrowserContext>(),
  journals: new Set<Journal>(),
};

/** A sink for the log of the main process. Errors are printed at once, too. */
export function followLog({ level, message, values }: LogRecord): void {
  if (level === 'error') console.error(message, ...values);
  if (level === 'debug') return;
  const said = values.map((value) => (typeof value === 'string' ? value : inspect(value)));
  const line = [new Date().toISOString().slice(11), level, message, ...said].join(' ');
  lines.push(line.replace(/\s+/g, ' ').slice(0, LINE_LENGTH));
  if (lines.length > LINES_KEPT) lines.shift();
}

/** Runs in the page: dialogs and notices first, since they explain the most. */
function textShown(length: number): string[] {
  const textsOf = (selector: string) =>
    [...document.querySelectorAll<HTMLElement>(selector)]
      .filter((each) => each.checkVisibility())
      // biome-ignore lint/performance/useDomNodeTextContent: only what is visible
      .map((each) => each.innerText.replace(/\s*\n\s*/g, ' | ').slice(0, length));
  const focus = document.activeElement?.cloneNode();
  return [
    ...textsOf('[role$="dialog"], [role="alert"], [data-sonner-toast]').map((each) => `! ${each}`),
    ...textsOf(document.querySelector('main') ? 'main' : 'body'),
    `focus: ${focus instanceof Element ? focus.outerHTML.slice(0, length / 5) : 'none'}`,
  ];
}

async function describePage(page: Page): Promise<string> {
  const silence = new Promise<string[]>((resolve) =>
    setTimeout(resolve, PAGE_WAIT_MS, ['The page does not respond.']),
  );
  const shown = page.evaluate(textShown, TEXT_LENGTH).catch((error) => [String(error)]);
  return [page.url(), ...(await Promise.race([shown, silence]))].join('\n  ');
}

/** All windows, the requests that failed or are under way, and the end of the log. */
async function describeState(): Promise<string> {
  const pages = [...evidence.windows].flatMap((context) => context.pages());
  const requests = [...evidence.journals]
    .flatMap((journal) => journal.requests)
    .filter(({ outcome }) => outcome === null || outcome === 'cut' || outcome >= 400)
    .map(({ method, target, outcome }) => `${outcome ?? 'under way'} ${method} ${target}`);
  return [
    TITLE,
    ...(await Promise.all(pages.map(describePage))),
    ['requests', ...requests.slice(-10)].join('\n  '),
    ['log', ...lines].join('\n  '),
  ].join('\n');
}

/** Returns the state as an error, unless there is none or one of these messages has it already. */
export async function stateAfter(messages: readonly string[]): Promise<Error | undefined> {
  const isKnown = messages.some((message) => message.includes(TITLE));
  if (isKnown || evidence.windows.size + lines.length === 0) return;
  return Object.assign(new Error(await describeState()), { stack: '' });
}

/** The same error, which then also says what the application showed. */
export async function withState(error: unknown): Promise<unknown> {
  if (error instanceof Error && !error.message.includes(TITLE))
    error.message += `\n${await describeState()}`;
  return error;
}
