/**
 * Formats a log line's values for a file: bounded, so that no line can stall the application, and
 * without user-written content.
 */

const MAX_ARGUMENTS = 12;
const MAX_TEXT = 1_024;
const MAX_STACK = 4_096;
const MAX_FIELDS = 20;
const MAX_DEPTH = 3;
const MAX_LINE = 8_192;

/** Written `access_token` or `accessToken`, in any case. */
const SENSITIVE_FIELDS: ReadonlySet<string> = new Set([
  'authorization',
  'accesstoken',
  'refreshtoken',
  'token',
  'password',
  'email',
  'message',
  'notes',
  'valuenumber',
  'valuetext',
  'data',
  'payload',
  'body',
]);

const isSensitive = (name: string) => SENSITIVE_FIELDS.has(name.replaceAll('_', '').toLowerCase());

/** With its causes, since of a failed connection they alone tell the reason. */
function textOfError({ stack, name, message, cause }: Error): string {
  const text = stack || `${name}: ${message}`;
  return cause instanceof Error ? `${text}\nCaused by ${textOfError(cause)}` : text;
}

const shortened = (text: string) =>
  text.length > MAX_TEXT ? `${text.slice(0, MAX_TEXT)}…[truncated]` : text;

function reduce(value: unknown, depth: number, met: WeakSet<object>): unknown {
  if (typeof value === 'string') return shortened(value);
  if (typeof value === 'bigint') return String(value);
  if (value instanceof Error) return textOfError(value).slice(0, MAX_STACK);
  if (typeof value !== 'object' || value === null) return value;
  if (met.has(value)) return '[circular]';
  met.add(value);
  if (Array.isArray(value) || value instanceof Uint8Array) return { array_length: value.length };
  return depth === MAX_DEPTH ? '[object]' : reduceFields(value, depth, met);
}

function reduceFields(value: object, depth: number, met: WeakSet<object>): object {
  const names = Object.keys(value);
  const reduced = names.slice(0, MAX_FIELDS).map((name) => {
    if (isSensitive(name)) return [name, '[redacted]'];
    // Never called: it could do anything, and take any time.
    const field = Object.getOwnPropertyDescriptor(value, name);
    return [name, field?.get ? '[accessor]' : reduce(field?.value, depth + 1, met)];
  });
  return {
    ...Object.fromEntries(reduced),
    ...(names.length > MAX_FIELDS && { __truncated: true }),
  };
}

export function formatFileLog(args: readonly unknown[]): string {
  const met = new WeakSet<object>();
  try {
    return args
      .slice(0, MAX_ARGUMENTS)
      .map((arg) => {
        const reduced = reduce(arg, 0, met);
        return typeof arg === 'string' ? reduced : JSON.stringify(reduced);
      })
      .join(' ')
      .slice(0, MAX_LINE);
  } catch {
    return '[unserializable log arguments]';
  }
}
