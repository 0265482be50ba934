import { requestChannels } from '../bridge/bridge-members';
import { entityVerbs } from '../bridge/entity-access';
import { entityChannels } from '../sdk/entity-channels';
import { knownTables } from '../sdk/table-lists';

/**
 * The only values that a timing may carry: no free text, row id or name can enter one. The main
 * process and the bridge script of every window check against these same lists.
 */
const performanceOperations = [
  'startup',
  'ipc.request',
  'storage.read',
  'storage.write',
  'sync.apply',
  'sync.pull',
  'analytics.flush',
  'analytics.compute',
  'ui.navigation',
  'ui.longtask',
  'ui.action',
] as const;

export type PerformanceOperation = (typeof performanceOperations)[number];

const phases = [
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

const queues = ['staff_time', 'app_opened', 'search_events', 'product_usage'];

const entityRequests = () =>
  entityChannels.flatMap((entity) =>
    [...Object.keys(entityVerbs), 'sync'].map((verb) => `${entity}:${verb}`),
  );

/** Allowed texts by metadata key, in the order in which a timing carries them. */
export const performanceNames = () =>
  ({
    table: knownTables,
    channel: [...requestChannels(), ...entityRequests()],
    queue: queues,
    phase: phases,
  }) satisfies Readonly<Record<string, readonly string[]>>;
