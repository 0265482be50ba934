/*
 * Runs one query against every kind of thing the search can list and merges the answers into one
 * outcome. Each kind has a source in a table keyed by its entity type; the source gets its matches
 * over IPC or from a list in the renderer and turns them into rows with a title, a subtitle and a
 * preview. `searchEverything` starts all sources at once, stamps each row with its type and sorts
 * out which kinds were cut short or failed. The sources share no state, but some read names from
 * the lookup store while they build their rows.
 */
import { clientNameOf } from '@shared/people/display-name';
import { isTaskOpen } from '@shared/tasks/vocabulary';
import { joinFacts } from '@shared/text/join-facts';
import {
  activityMetricKeys,
  activityTypeLabel,
  catalogLanguage,
} from '@shared/training/activity-catalogue';
import { muscleGroupLabel } from '@shared/training/muscle-taxonomy';
import type { TFunction } from 'i18next';
import { rankActivitiesForQuery } from '@/features/exercises/lib/activity-search';
import {
  matchingSettingsDestinations,
  settingsDestinationPath,
} from '@/features/settings/lib/settings-destinations';
import { taskTitle } from '@/features/tasks/hooks/use-task-title';
import type { PersonNameResolver } from '@/hooks/use-person-name-resolver';
import { enumLabel } from '@/lib/enum-label';
import { formatCalendarDate } from '@/lib/format';
import { ipc, unwrap } from '@/lib/ipc';
import { LIBRARIES, libraryConditions } from '@/lib/library/library-kinds';
import { resolvePersonName } from '@/lib/person-name';
import { fetchAllEntityRows } from '@/lib/query/fetch-all-entity-rows';
import { whereIn } from '@/lib/query/filters';
import { useLookupStore } from '@/stores/lookup-store';
import { SEARCH_ENTITY_TYPES, type SearchEntityType, type SearchResult } from './search-result';

export interface SearchRequest {
  readonly query: string;
  readonly actorId: string | undefined;
  readonly companyId: string | undefined;
  readonly language: string;
  readonly t: TFunction;
}

/**
 * What a source answers. `type` is left out because `searchEverything` adds it from the key it
 * called the source by. Without a `total` the kind counts as complete.
 */
interface Hits {
  readonly hits: readonly Omit<SearchResult, 'type'>[];
  /** How many match in all, where that is known. */
  readonly total?: number;
}

type Source = (request: SearchRequest) => Promise<Hits>;

/**
 * The most rows that a template, client, task or activity source lists. Settings and exercises are
 * not cut here.
 */
const RESULT_LIMIT = 10;

/**
 * Builds the source of one library. The kind decides the entity that is read and the conditions
 * that limit it to this user and company.
 */
const templates =
  (kind: 'workout' | 'nutrition' | 'supplement' | 'survey'): Source =>
  async ({ query, actorId, companyId }) => {
    const { items, total } = unwrap(
      await ipc.entity(LIBRARIES[kind].entity).getPageAdvanced({
        search: query,
        filters: libraryConditions(kind, actorId, companyId),
        orderBy: 'name',
        orderDir: 'ASC',
        limit: RESULT_LIMIT,
      }),
    );
    const hits = items.map(({ id, name, description }) => ({
      id,
      title: name ?? '',
      subtitle: '',
      preview: description ?? '',
    }));
    return { hits, total };
  };

const SOURCES: Readonly<Record<SearchEntityType, Source>> = {
  workout_template: templates('workout'),
  nutrition_template: templates('nutrition'),
  supplement_template: templates('supplement'),
  survey: templates('survey'),

  async client({ query }) {
    const { items, total } = unwrap(
      await ipc.clients.getRoster({ search: query, offset: 0, limit: RESULT_LIMIT }),
    );
    // Read through `getState`, since no hook can be called here. The names are those the store
    // holds at this moment.
    const { getDisplayName } = useLookupStore.getState();
    const hits = items.map((client) => ({
      id: client.id,
      title: clientNameOf(client),
      subtitle: client.email,
      preview: joinFacts(...client.trainers.map(({ id }) => getDisplayName(id)), client.phone),
    }));
    return { hits, total };
  },

  async task({ query, t }) {
    // The request carries no limit, so the cut is made here. `total` comes from the answer: if it
    // reports 14 tasks, 10 are listed and the kind is marked as cut.
    const { tasks, total } = unwrap(await ipc.tasks.getListModel({ search: query }));
    const found = tasks.slice(0, RESULT_LIMIT);
    const ids = found.map(({ id }) => id);
    const rows = await fetchAllEntityRows('tasks', { filters: [whereIn('id', ids)] });
    // Keyed by id, so the order in which the rows arrive doesn't matter. A task without a row gets
    // an empty preview.
    const descriptions = new Map(rows.map(({ id, description }) => [id, description]));
    const { profiles } = useLookupStore.getState();
    const nameOf: PersonNameResolver = (id) =>
      resolvePersonName(id, profiles, t('common.unknownPerson'));
    // A missing date passes through as null and ends as an empty subtitle.
    const due = (date: string | null) =>
      date && t('search.due', { date: formatCalendarDate(date) });
    // An open task shows when it is due, any other its status.
    const hits = found.map(({ status, dueDate, ...task }) => ({
      id: task.id,
      title: taskTitle(task, nameOf),
      subtitle: (isTaskOpen(status) ? due(dueDate) : enumLabel(t, 'taskStatus', status)) ?? '',
      preview: descriptions.get(task.id) ?? '',
    }));
    return { hits, total };
  },

  // Gives no `total`: all matching destinations are listed, so there is nothing to report as cut.
  setting: async ({ query, t }) => ({
    hits: matchingSettingsDestinations(query, t).map((destination) => ({
      id: destination.id,
      title: t(destination.titleKey),
      subtitle: settingsDestinationPath(destination, t),
      preview: t(destination.descriptionKey),
    })),
  }),

  // `t` is taken out because the rest is sent over IPC, and a function can't be cloned for another
  // process.
  async exercise({ t, ...request }) {
    const { query, ...scope } = request;
    const rows = unwrap(await ipc.exerciseCatalog.globalSearch(request));
    const ids = rows.map(({ id }) => id);
    // The user searches and reads them in the interface's language.
    const names = ids.length > 0 ? unwrap(await ipc.exerciseCatalog.names({ ...scope, ids })) : {};
    // A row without a name in that language keeps its own. `||` also passes over an empty
    // description, to the instructions.
    const hits = rows.map((row) => ({
      id: row.id,
      title: names[row.id] ?? row.name,
      subtitle: joinFacts(
        row.primary_muscle_group && muscleGroupLabel(row.primary_muscle_group, request.language),
        enumLabel(t, 'equipment', row.equipment),
      ),
      preview: row.description || row.instructions || '',
    }));
    return { hits };
  },

  async activity({ query, language, t }) {
    const ranked = rankActivitiesForQuery(query);
    // The inner `key` is that of a metric and hides the activity's `key`. `total` counts the
    // ranking before this cut.
    const hits = ranked.slice(0, RESULT_LIMIT).map(({ type: { key, family } }) => ({
      id: key,
      title: activityTypeLabel(key, catalogLanguage(language)),
      subtitle: enumLabel(t, 'activityFamily', family),
      preview: joinFacts(...activityMetricKeys(key).map((key) => enumLabel(t, 'metricField', key))),
    }));
    return { hits, total: ranked.length };
  },
};

export interface SearchOutcome {
  readonly results: readonly SearchResult[];
  /** Kinds with more matches than are listed. */
  readonly cut: readonly SearchEntityType[];
  /**
   * Kinds whose source rejected. They add no results and don't appear in `cut`.
   */
  readonly failed: readonly SearchEntityType[];
}

/**
 * All kinds arrive together, so a slower one never moves the selection. One that fails doesn't
 * affect the others.
 */
export async function searchEverything(request: SearchRequest): Promise<SearchOutcome> {
  // Each rejection is turned into an empty entry, as a single one would make `Promise.all` reject
  // and lose the other kinds. The entries keep the order of `SEARCH_ENTITY_TYPES`, whichever
  // source ends first.
  const kinds = await Promise.all(
    SEARCH_ENTITY_TYPES.map((type) =>
      SOURCES[type](request).then(
        ({ hits, total = 0 }) => ({ type, hits, isCut: total > hits.length, hasFailed: false }),
        () => ({ type, hits: [], isCut: false, hasFailed: true }),
      ),
    ),
  );
  return {
    results: kinds.flatMap(({ type, hits }) => hits.map((hit) => ({ ...hit, type }))),
    cut: kinds.filter(({ isCut }) => isCut).map(({ type }) => type),
    failed: kinds.filter(({ hasFailed }) => hasFailed).map(({ type }) => type),
  };
}
