/** Takes identifiers, addresses and secrets out of a report before it leaves the machine. */
import { isRecord, isText, type UnknownRecord } from '../core/guards';
import { isTransportNoiseEvent, isTransportNoiseMessage } from '../sdk/transport-noise';
import type { ScrubbableBreadcrumb, ScrubbableEvent } from './report';

/** Returns 8 hexadecimal digits; an empty identifier has no pseudonym. */
export type Pseudonym = (id: string) => string | undefined;

const REDACTED = '[redacted]';
const MAX_DEPTH = 8;

const UUID = /[\da-f]{8}(?:-[\da-f]{4}){3}-[\da-f]{12}/gi;

const SECRETS = [
  /[\p{L}\d._%+-]{1,64}(?:@|%40)[\p{L}\d.-]{1,255}\.\p{L}{2,}/gu,
  /\beyJ[\w-]+\.[\w-]+\.[\w-]*/g,
  /(?<=\bBearer )[\w.~+/=-]+/gi,
  /(?<=(?:token|password|secret|signature|credential|api_?key)(?:=|":\s?"))[^\s&"']+/gi,
  // What JSON.parse quotes of a text that it can't read, a few words at most: without that limit,
  // a long report takes seconds.
  /(?<=, (?:\.{3})?").{0,99}(?="(?:\.{3})? is not valid JSON)/gs,
  // Files are named after clients, and folders after the machine's user.
  /(?<=\bE[A-Z\d]+: [^'\n]+, \w+ ')[^\n]+(?=')/g,
  /(?<=[\\/](?:home|Users)[\\/]{1,2})[^'"\n]+/g,
];

/** Keys are compared in lower case and without separators: `client_id` is `clientId`. */
const IDENTIFIER_KEY =
  /^(?:user|client|trainer|company|manager|owner|actor|tenant|profile|sender|recipient)id$/;
const SENSITIVE_KEY =
  /(?:email|emailaddress|token|password|secret|apikey|authorization|cookie|useragent)$|^(?:ip|ipaddress|remoteaddr|remoteaddress|xforwardedfor)$/;

export const isPseudonym = (text: string): boolean => /^[\da-f]{8}$/i.test(text);

export const scrubUuidsWith = (text: string, hash: Pseudonym): string =>
  text.replace(UUID, (id) => hash(id) ?? REDACTED);

const scrubText = (text: string, hash: Pseudonym): string =>
  scrubUuidsWith(
    SECRETS.reduce((rest, secret) => rest.replace(secret, REDACTED), text),
    hash,
  );

/** Returns a copy: a breadcrumb's data may be an object that the application still uses. */
export function scrubValue(value: unknown, hash: Pseudonym, depth: number): unknown {
  if (isText(value) || value instanceof Error) return scrubText(String(value), hash);
  if (typeof value !== 'object' || value === null || value instanceof Date) return value;
  if (depth >= MAX_DEPTH) return REDACTED;
  if (isRecord(value)) return scrubMapWith(value, hash, depth + 1);
  return Object.values(value).map((item) => scrubValue(item, hash, depth + 1));
}

export function scrubMapWith(map: UnknownRecord, hash: Pseudonym, depth = 0): UnknownRecord {
  const scrubEntry = (key: string, value: unknown) => {
    const name = key.toLowerCase().replace(/[_-]/g, '');
    // A page's breadcrumbs pass here twice, and must keep their first pseudonym.
    if (IDENTIFIER_KEY.test(name) && isText(value))
      return isPseudonym(value) ? value : (hash(value) ?? value);
    if (SENSITIVE_KEY.test(name) && value !== null && value !== undefined) return REDACTED;
    return scrubValue(value, hash, depth);
  };
  return Object.fromEntries(
    Object.entries(map).map(([key, value]) => [scrubText(key, hash), scrubEntry(key, value)]),
  );
}

export function scrubBreadcrumbWith<Crumb extends ScrubbableBreadcrumb>(
  crumb: Crumb,
  hash: Pseudonym,
): Crumb {
  return {
    ...crumb,
    ...(isText(crumb.message) && { message: scrubText(crumb.message, hash) }),
    ...(crumb.data && { data: scrubMapWith(crumb.data, hash) }),
  };
}

export function scrubEventWith<Event extends ScrubbableEvent>(
  event: Event,
  hash: Pseudonym,
): Event {
  const { user, message, request, exception, breadcrumbs } = event;
  const scrubbed: ScrubbableEvent = {};
  if (user) {
    const { id, email: _email, ip_address: _address, ...rest } = user;
    scrubbed.user = { ...rest, id: isText(id) && id.length > 8 ? (hash(id) ?? id) : id };
  }
  if (isText(message)) scrubbed.message = scrubText(message, hash);
  if (request) {
    scrubbed.request = {
      ...request,
      url: request.url && scrubText(request.url, hash),
      query_string: scrubValue(request.query_string, hash, 0),
    };
  }
  if (exception?.values) {
    const values = exception.values.map((each) => ({
      ...each,
      value: each.value && scrubText(each.value, hash),
    }));
    scrubbed.exception = { ...exception, values };
  }
  for (const key of ['extra', 'tags', 'contexts'] as const) {
    const map = event[key];
    if (map) scrubbed[key] = scrubMapWith(map, hash);
  }
  if (breadcrumbs)
    scrubbed.breadcrumbs = breadcrumbs.map((each) => scrubBreadcrumbWith(each, hash));
  return { ...event, ...scrubbed };
}

/** A lost connection says nothing about the application. */
export const isNoiseReport = ({ exception, message }: ScrubbableEvent): boolean =>
  isTransportNoiseEvent(exception?.values) || isTransportNoiseMessage(message);
