import { logger } from '../logger';
import type { DesktopPage, PageEvents } from '../platform/desktop';

type ConsoleLevel = 'error' | 'warn' | 'log';

const RELAYED: Readonly<Record<string, readonly ConsoleLevel[]>> = {
  off: [],
  error: ['error'],
  warn: ['error', 'warn'],
};

/** `off`, `error` and `warn`; any other word relays everything. */
const relayMode = (): string => process.env.QUORVANDEL_RENDERER_CONSOLE ?? 'warn';

const levelOf = ({ level }: PageEvents['console']): ConsoleLevel =>
  level === 'error' ? 'error' : level === 'warning' ? 'warn' : 'log';

/** Copies what a page writes to its console into our log. */
export function relayPageConsole(page: DesktopPage): void {
  page.on('console', (line) => {
    const mode = relayMode();
    const level = levelOf(line);
    if (Object.hasOwn(RELAYED, mode) && !RELAYED[mode]?.includes(level)) return;
    // Never as an error of ours: pages report their failures themselves.
    const write = level === 'log' ? logger.info : logger.warn;
    write(`[RendererConsole:${level}] ${line.text} ${line.source}:${line.line}`);
  });
}
