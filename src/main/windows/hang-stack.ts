import { setTimeout as wait } from 'node:timers/promises';
import type { DesktopPage } from '../platform/desktop';
import type { StackFrame } from '../services/performance/telemetry';

const MAX_FRAMES = 32;
/** What the browser returns for a page that does not allow its stack to be read. */
const REFUSED = 'Website owner has not opted in';
/** `at name (address:line:column)` or `at address:line:column`. */
const FRAME = /^\s*at (?:(?<name>.+?) \()?(?<file>.+?):(?<line>\d+):(?<column>\d+)\)?$/;

function parseFrame(line: string): StackFrame[] {
  const { name, file = '', line: lineno, column } = FRAME.exec(line)?.groups ?? {};
  if (!file) return [];
  const filename = file.startsWith('data:') ? '<inline>' : file.replace(/[?#].*$/, '');
  return [
    { filename, ...(name && { function: name }), lineno: Number(lineno), colno: Number(column) },
  ];
}

/** Where a page hangs: its innermost frames, without anything that an address may carry. */
export async function captureRendererHangStack(
  page: Pick<DesktopPage, 'callStack'>,
  timeoutMs = 1_000,
): Promise<readonly StackFrame[]> {
  try {
    const stack = await Promise.race([page.callStack(), wait(timeoutMs, null, { ref: false })]);
    if (!stack || stack.includes(REFUSED)) return [];
    // Reports list the outermost call first.
    return stack.split('\n').toReversed().flatMap(parseFrame).slice(-MAX_FRAMES);
  } catch {
    return [];
  }
}
