/*
 * Pins down which queries are read again when a table changes. Some entities are checked against
 * their complete list of keys, and single pairs of table and query stand for the rest of the map.
 * Another test holds the handwritten paths against the real key builders, since a misspelt path
 * would match no query and fail silently. The last one checks which tables are listened to at all.
 */
import { entityNameOf } from '@shared/sdk/entity-channels';
import { tableNames } from '@shared/sdk/schema/tables';
import { describe, expect, it } from 'vitest';
import { type QueryKey, queryKeys } from './keys';
import { SYNC_TABLES } from './query-invalidation';
import { entityInvalidationKeys, rowReadsOf, sensorReads } from './table-reads';

const paths = (keys: readonly QueryKey[]) => keys.map((key) => key.join('/')).sort();

/**
 * Compares part by part, as the cache does with a prefix: `clients/notes` reaches
 * `clients/notes/a`, but a key longer than the read doesn't match. It looks at row reads only,
 * without the computed figures that `readsOf` adds.
 */
const reaches = (table: string, read: QueryKey): boolean =>
  rowReadsOf(table).some((key) => key.every((part, index) => part === read[index]));

describe('what a write refreshes', () => {
  // `day_overrides` is a source of the figures but not of the exercise lists, so it adds the
  // client and portfolio roots and nothing for the lists. The other two entities feed no figures.
  // The expected keys must be in sorted order, because `paths` sorts.
  it.each([
    [
      'dayOverrides',
      [
        'analytics/client',
        'analytics/portfolio',
        'analytics/survey-metrics',
        'calendar',
        'clientActivity',
        'clients/insightsPillars',
        'entity/dayOverrides',
        'sync/unsent',
      ],
    ],
    ['equipmentVariants', ['entity/equipmentVariants', 'entity/exercises', 'sync/unsent']],
    ['customFieldValues', ['entity/customFieldValues', 'sync/unsent']],
  ] as const)('%s', (entity, keys) => {
    expect(paths(entityInvalidationKeys(entity))).toEqual(keys);
  });

  it('names each key once, also those of its caller', () => {
    // A note already refreshes `calendar`, so this second key is a duplicate that must disappear.
    // The first is narrower than `clients/notes` and stays beside it.
    const extra = [queryKeys.clients.notes('a'), queryKeys.calendar.all()];
    const keys = paths(entityInvalidationKeys('clientNotes', extra));
    expect(keys).toContain('clients/notes/a');
    expect(keys.filter((key) => key === 'calendar')).toHaveLength(1);
  });
});

it('fans out only to prefixes that begin a real key', () => {
  const builders = Object.values(queryKeys).flatMap((family) => Object.values(family));
  // Built without arguments, a key still has its fixed leading parts. The closing slash makes a
  // prefix match whole parts only: `clients/note` doesn't begin `clients/notes/`.
  const known = builders.map((build: () => QueryKey) => `${build().join('/')}/`);
  // Entity keys take the entity as an argument, so the builders above can't supply these names.
  known.push(...tableNames.map((table) => `entity/${entityNameOf(table)}/`), 'entity/tasks/model/');
  const prefixes = paths([...tableNames.flatMap(rowReadsOf), ...sensorReads]);
  const unreal = prefixes.filter((prefix) => !known.some((key) => key.startsWith(`${prefix}/`)));
  expect(unreal).toEqual([]);
});

describe('a change reaches', () => {
  it.each([
    ['client_trainer_assignments', queryKeys.clients.rosterAssignments('c')],
    ['client_trainer_assignments', queryKeys.clientTrainerAssignments.contract('x')],
    ['client_contracts', queryKeys.clients.activeContract('a')],
    ['client_contracts', queryKeys.clients.coaching('c')],
    ['client_group_memberships', queryKeys.clientGroups.assignment('a')],
    ['trainer_substitutions', queryKeys.substitutions.active('t')],
    ['profiles', queryKeys.profiles.timezone('a')],
    ['workout_templates', queryKeys.workouts.templates({ folder: 'f' })],
    ['task_comments', queryKeys.tasks.listModel({}, {})],
    ['health_data_consent', queryKeys.entity.list('metricEntries')],
    ['health_data_consent', queryKeys.audit.log('c', {})],
    ['health_data_consent', queryKeys.ai.state('actor')],
    ['user_company_roles', queryKeys.chat.clients()],
    ['profiles', queryKeys.chat.clients('client')],
    ['survey_completions', queryKeys.analytics.surveyPortfolio('c', 30)],
    ['workout_exercises', queryKeys.calendar.occurrence('k', 'w', '2026-03-01')],
    ['client_goals', queryKeys.clients.engagementOverview('u', 'c')],
    ['client_goals', queryKeys.analytics.goalsByTrainer({})],
    ['client_trainer_assignments', queryKeys.analytics.goalsByTrainer({})],
    ['client_trainer_assignments', queryKeys.analytics.staffComparison(30)],
    ['manager_trainer_assignments', queryKeys.contracts.renewals('', '')],
    ['user_company_roles', queryKeys.analytics.staffManagers(30)],
    ['supplement_plan_items', queryKeys.clients.insightsPillars('a')],
    ['exercise_translations', queryKeys.clientActivity.feed('a', 'k', [], {})],
    ['client_contracts', queryKeys.contracts.renewals('', '')],
    ['client_contracts', queryKeys.programStudio.targets('u', 'c', 'a')],
    ['supplement_completions', queryKeys.medication.completions('u', 'c', 'a', '', '')],
  ])('from %s %j', (table, read) => {
    expect(reaches(table, read)).toBe(true);
  });

  // Measurements reach `calendar/facts` but not `calendar` as a whole. Listing them under a
  // broader key would read plans and notes again with each new value.
  it('no plan, note or contract from a stream of measurements, and no duplicate lookup', () => {
    const { clients, calendar, duplicates } = queryKeys;
    const apart = [clients.notes('a'), clients.contracts('a'), clients.roster('u', 'c', 'r', {})];
    expect(apart.some((read) => reaches('metric_entries', read))).toBe(false);
    expect(reaches('metric_entries', calendar.plans('a'))).toBe(false);
    expect(reaches('profiles', duplicates.profileCandidates({}))).toBe(false);
  });
});

it('listens to every mirrored table that announces changes and has no listener of its own', () => {
  // An empty list would pass the check for excluded tables below, so the size is checked first.
  expect(SYNC_TABLES.length).toBeGreaterThan(80);
  expect(SYNC_TABLES).toEqual(expect.arrayContaining(['profiles', 'kb_courses', 'kb_modules']));
  const apart = SYNC_TABLES.filter((table) =>
    /^chat_|^notifications$|^health_samples$/.test(table),
  );
  expect(apart).toEqual([]);
});
