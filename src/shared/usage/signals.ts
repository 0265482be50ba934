/** Checks what a window reports against the catalogue. */
import { z } from 'zod';
import { asRecord, isOneOf } from '../core/guards';
import { ownEntry } from '../core/own-entry';
import {
  type AllowedProps,
  isUsageEventName,
  isUsageFlowName,
  isUsageScreen,
  PRODUCT_USAGE_EVENTS,
  PRODUCT_USAGE_FLOWS,
  PRODUCT_USAGE_MAX_PROPS,
  type UsageEntry,
  type UsageEventName,
  type UsageFlowName,
} from './catalogue';
import type { UsageScreen } from './screens';

/**
 * An unknown name gives an empty object, so callers need no check of their own and simply keep no
 * props.
 */
export const allowedProps = (kind: 'event' | 'flow', name: string): AllowedProps =>
  ownEntry<UsageEntry>(kind === 'event' ? PRODUCT_USAGE_EVENTS : PRODUCT_USAGE_FLOWS, name)
    ?.props ?? {};

/** Keeps the props whose name and value are in the catalogue; undefined when none is. */
export function sanitizeUsageProps(
  kind: 'event' | 'flow',
  name: string,
  raw: unknown,
): Readonly<Record<string, string>> | undefined {
  const allowed = allowedProps(kind, name);
  // For `plan_saved`, `{ name: 'Anna', mode: 'Anna', domain: 'habit' }` keeps `domain` alone:
  // `name` has no list and 'Anna' is no mode. Cutting to the maximum comes last, so refused props
  // take up no places.
  const kept = Object.entries(asRecord(raw))
    .flatMap(([prop, value]) =>
      isOneOf(ownEntry(allowed, prop) ?? [], value) ? [[prop, value] as const] : [],
    )
    .slice(0, PRODUCT_USAGE_MAX_PROPS);
  return kept.length > 0 ? Object.fromEntries(kept) : undefined;
}

const screen = z.custom<UsageScreen>(isUsageScreen);

/** Not checked here: a bad prop is dropped by `sanitizeUsageProps` and doesn't cost the signal. */
const props = z.unknown().optional();

/**
 * Shared by the start and the end of a flow, so both carry a name and an id. The id must be a
 * hyphenated UUID with a version digit from 1 to 8, in either letter case.
 */
const attempt = {
  name: z.custom<UsageFlowName>(isUsageFlowName),
  flowId: z.string().regex(/^[\da-f]{8}-[\da-f]{4}-[1-8][\da-f]{3}-[89ab][\da-f]{3}-[\da-f]{12}$/i),
  props,
};

/**
 * Strict objects refuse the whole signal for one extra key, such as a `screen` on `flow_end`.
 */
const signalSchema = z.discriminatedUnion('kind', [
  z.strictObject({ kind: z.literal('screen'), screen }),
  z.strictObject({
    kind: z.literal('feature'),
    name: z.custom<UsageEventName>(isUsageEventName),
    screen: screen.optional(),
    props,
  }),
  z.strictObject({ kind: z.literal('flow_start'), ...attempt, screen: screen.optional() }),
  z.strictObject({
    kind: z.literal('flow_end'),
    ...attempt,
    result: z.enum(['completed', 'failed', 'abandoned']),
  }),
]);

/**
 * `props` stays `unknown` in this type, so a valid signal still has to go through
 * `sanitizeUsageProps`.
 */
export type UsageSignal = Readonly<z.output<typeof signalSchema>>;

export const validUsageSignal = (raw: unknown): raw is UsageSignal =>
  signalSchema.safeParse(raw).success;
