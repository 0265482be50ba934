/*
 * Turns three kinds of browser events, console calls, uncaught exceptions and log entries, into
 * lines of one shape and hands each to `report`. The text is built first and the remote objects
 * are released after that, so the receiver gets plain strings and never a handle into the page.
 */
import type { Protocol } from 'devtools-protocol';
import type { PageEvents } from '../../desktop';
import type { DevToolsSession } from '../browser/devtools-connection';

type Line = PageEvents['console'];

const levels: Readonly<Record<string, Line['level']>> = {
  error: 'error',
  assert: 'error',
  warning: 'warning',
  debug: 'debug',
  verbose: 'debug',
};

/**
 * Names without an entry, such as `log` or `table`, count as `info`.
 */
const levelOf = (name: string): Line['level'] => levels[name] ?? 'info';

/** Reports what a page writes to its console, and the browser's own messages about it. */
export function relayConsole(session: DevToolsSession, report: (line: Line) => void): void {
  /** The browser keeps whatever a line names, be it a whole closed tab, for later inspection. */
  const letGo = (objects: readonly (Protocol.Runtime.RemoteObject | undefined)[]) => {
    // Plain values such as strings and numbers carry no object id, so a line made of these alone
    // costs no extra command.
    if (!objects.some((object) => object?.objectId)) return;
    session.attempt('Runtime.releaseObjectGroup', { objectGroup: 'console' });
  };
  session.on('Runtime.consoleAPICalled', ({ type, args, stackTrace }) => {
    const text = args.map(textOf).join(' ');
    report({ level: levelOf(type), text, ...placeOf(stackTrace?.callFrames[0]) });
    letGo(args);
  });
  session.on('Runtime.exceptionThrown', ({ exceptionDetails }) => {
    const { text, exception, url = '', lineNumber } = exceptionDetails;
    const message = exception ? `${text} ${textOf(exception)}` : text;
    // The protocol counts the lines of exceptions and call frames from zero, hence the added one.
    report({ level: 'error', text: message, source: url, line: lineNumber + 1 });
    letGo([exception]);
  });
  session.on('Log.entryAdded', ({ entry }) => {
    const { level, text, url = '', lineNumber = 0, args = [] } = entry;
    report({ level: levelOf(level), text, source: url, line: lineNumber });
    letGo(args);
  });
  // Sent after the listeners are in place, because enabling the log also delivers the entries
  // collected so far.
  session.attempt('Log.enable');
}

/**
 * Strings stay without quotes and other plain values become JSON. An object that came without its
 * value shows its description, and `undefined`, which has neither, shows its type.
 */
function textOf({ value, description, type }: Protocol.Runtime.RemoteObject): string {
  if (typeof value === 'string') return value;
  return value === undefined ? (description ?? type) : JSON.stringify(value);
}

/**
 * Without a call frame the source is empty and the line is 0, which no real frame yields.
 */
function placeOf(frame: Protocol.Runtime.CallFrame | undefined): Pick<Line, 'source' | 'line'> {
  return { source: frame?.url ?? '', line: frame ? frame.lineNumber + 1 : 0 };
}
