/**
 * The only names that a timing may carry: no free text, row id or name can enter one. The main
 * process and the bridge script of every window check against these same lists.
 */

import type { NameKey } from '../performance/timing';
import { DESKTOP_PERFORMANCE_CATALOGS } from '../performance/usage-event-names';
import { entityChannels } from '../sdk/entity-channels';
import { knownTables } from '../sdk/table-lists';
import { DESKTOP_USAGE_SCREENS } from '../usage/screens';
import { requestChannels } from './bridge-members';
import { entityVerbs } from './entity-access';

const DESKTOP_PERFORMANCE_PHASES = [
  'startup',
  'hydrate',
  'flush',
  'pull',
  'apply',
  'commit',
  'heartbeat',
  'longtask',
  'mount',
  'query',
  'decode',
  'validate',
  'admit',
  'enqueue',
  'inputs',
  'workout',
  'progress',
  'goals',
  'communication',
  'nutrition',
  'supplements',
  'contract',
  'riverezu',
  'engagement',
  'risks',
];

const DESKTOP_PERFORMANCE_QUEUES = [
  'staff_time',
  'app_opened',
  'search_events',
  'product_usage',
] as const;

export type EventKind = (typeof DESKTOP_PERFORMANCE_QUEUES)[number];

export const DESKTOP_PERFORMANCE_TABLES: ReadonlySet<string> = new Set(knownTables);

const entityRequests = () =>
  entityChannels.flatMap((entity) =>
    [...Object.keys(entityVerbs), 'sync'].map((verb) => `${entity}:${verb}`),
  );

/** Allowed texts by metadata key, in the order in which a timing carries them. */
export const performanceNames = () =>
  ({
    table: [...DESKTOP_PERFORMANCE_TABLES],
    channel: [...new Set([...requestChannels(), ...entityRequests()])],
    screen: DESKTOP_USAGE_SCREENS,
    catalog: DESKTOP_PERFORMANCE_CATALOGS,
    queue: DESKTOP_PERFORMANCE_QUEUES,
    phase: DESKTOP_PERFORMANCE_PHASES,
  }) satisfies Readonly<Record<NameKey, readonly string[]>>;
