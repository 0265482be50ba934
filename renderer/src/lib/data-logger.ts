type Level = 'log' | 'warn' | 'error';

const MAX_TEXT = 200;
const MAX_RECORD = 2000;

const cut = (text: string, length: number, mark: string): string =>
  text.length > length ? `${text.slice(0, length)}${mark}` : text;

/** What a value looks like in a line; only texts inside records are cut. */
function serialise(value: unknown): unknown {
  if (value === undefined) return 'undefined';
  if (value === null) return 'null';
  if (typeof value !== 'object') return value;
  try {
    const json = JSON.stringify(value, (_key, inner) =>
      typeof inner === 'string' ? cut(inner, MAX_TEXT, '…') : inner,
    );
    return cut(json, MAX_RECORD, '… [truncated]');
  } catch {
    return String(value);
  }
}

/** Writes to the page's console and to the log of the main process. */
function write(level: Level, tag: string, ...values: unknown[]): void {
  const prefix = `[${new Date().toISOString().slice(11, 23)}] ${tag}`;
  const written = values.map(serialise);
  console[level](prefix, ...written);
  try {
    window.desktopApi?.rendererLog?.(level, prefix, ...written);
  } catch {
    // The line remains in the page's console.
  }
}

/**
 * The log of a page's data flow. Forwarded values are text, so the log files can't find secrets
 * in them by field name: hand it no tokens and no passwords.
 */
export const dlog = {
  ipc: (channel: string, input: unknown, result: unknown) =>
    write('log', '[IPC]', `→ ${channel}`, { input, result }),
  ipcError: (channel: string, input: unknown, error: unknown) =>
    write('error', '[IPC]', `✗ ${channel}`, { input, error: String(error) }),
  store: (name: string, action: string, data?: unknown) =>
    write('log', `[Store:${name}]`, action, data),
  storeError: (name: string, action: string, error: unknown) =>
    write('error', `[Store:${name}]`, action, String(error)),
  hook: (name: string, event: string, data?: unknown) =>
    write('log', `[Hook:${name}]`, event, data),
  boot: (step: string, data: unknown = '') => write('log', '[Boot]', step, data),
  bootError: (step: string, error: unknown) => write('error', '[Boot]', step, String(error)),
  info: (tag: string, ...values: unknown[]) => write('log', tag, ...values),
  warn: (tag: string, ...values: unknown[]) => write('warn', tag, ...values),
  error: (tag: string, ...values: unknown[]) => write('error', tag, ...values),
};
