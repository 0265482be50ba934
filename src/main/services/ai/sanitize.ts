import { isRecord, isText, type UnknownRecord } from '@shared/core/guards';

const SECRET_NAME = /password|secret|token|api_?key|authorization|signed_?url/i;
const ADDRESS = /\bhttps?:\/\/[^\s"'<>]+/gi;
/** Stands for an address with a signature. */
export const REMOVED = '[entfernt]';
const SIGNATURE = /[?&][\w-]*(signature|sig|token|credential)=/i;

function clean(value: unknown): unknown {
  if (isText(value))
    return value.replace(ADDRESS, (address) => (SIGNATURE.test(address) ? REMOVED : address));
  if (Array.isArray(value)) return value.map(clean);
  return isRecord(value) ? sanitizeAiData(value) : value;
}

/** Removes password hashes, tokens and signed addresses, at any depth. */
export const sanitizeAiData = (row: UnknownRecord): UnknownRecord =>
  Object.fromEntries(
    Object.entries(row)
      .filter(([name]) => !SECRET_NAME.test(name))
      .map(([name, value]) => [name, clean(value)]),
  );
