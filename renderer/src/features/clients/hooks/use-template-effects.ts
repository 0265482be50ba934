/*
 * Works out, for one template and a set of clients, who would newly receive it and what that would
 * change for them. Three queries over the whole set and one settings query per client feed array
 * filters that run on each render. The filters narrow step by step: clients with an open contract,
 * then those without the template, then those who hold another one. A read still pending counts as
 * empty, so the lists mean little before `isKnown` is true.
 */
import { clientFeatureQuery } from '@/hooks/use-client-feature-settings';
import type { Named } from '@/hooks/use-for-many';
import type { ClientFeatureKey } from '@/lib/client-features';
import { queryKeys } from '@/lib/query/keys';
import { combineReads } from '@/lib/query/read-state';
import { useQueries, useQuery } from '@/lib/query/view-query';
import { PLAN_ENTITIES, type TemplateType } from '../lib/assign-template';
import { openContractIds } from '../lib/bulk-actions';
import { CURRENT_TEMPLATES } from '../lib/current-templates';
import { doubledByTemplate } from '../lib/doubled-by-template';

const FEATURES: Readonly<Record<TemplateType, ClientFeatureKey>> = {
  workout: 'workout',
  nutrition: 'nutrition',
  supplement: 'supplements',
};

/**
 * Results keep the order of `clientIds`, so the index joins each one to its client. A single
 * failed read rejects the whole set.
 */
async function withoutContract(clientIds: readonly string[]): Promise<ReadonlySet<string>> {
  const contracts = await Promise.all(clientIds.map(openContractIds));
  return new Set(clientIds.filter((_, index) => contracts[index]?.length === 0));
}

/**
 * Who gets a template, and what that does to them: the same as a single client's panels say, which nobody opens
 * after an action on many. `templateId` is empty until one is chosen.
 */
export function useTemplateEffects(
  kind: TemplateType,
  templateId: string,
  clients: readonly Named[],
  enabled: boolean,
) {
  const ids = clients.map(({ id }) => id);
  const keyOf = (question: object) =>
    queryKeys.entity.library(PLAN_ENTITIES[kind], { ...question, ids }, true);
  const current = useQuery({
    queryKey: keyOf({ about: 'templates' }),
    queryFn: () => CURRENT_TEMPLATES[kind](ids),
    enabled,
  });
  const closed = useQuery({
    queryKey: keyOf({ about: 'contracts' }),
    queryFn: () => withoutContract(ids),
    enabled,
  });
  const doubled = useQuery({
    queryKey: keyOf({ about: 'doses', templateId }),
    queryFn: () => doubledByTemplate(templateId, ids),
    enabled: enabled && kind === 'supplement' && templateId !== '',
  });
  const settings = useQueries({
    queries: ids.map((id) => ({
      ...clientFeatureQuery(id),
      enabled: enabled && templateId !== '',
    })),
  });

  const templatesOf = ({ id }: Named) => current.data?.get(id) ?? [];
  const given = clients.filter(({ id }) => !closed.data?.has(id));
  // With `push` chosen and open contracts for a, b and c, who hold `push`, `legs` and nothing,
  // `missing` is b and c, and `following` is b alone.
  const missing = given.filter((client) => !templatesOf(client).includes(templateId));
  const following = missing.filter((client) => templatesOf(client).length > 0);
  // Only an explicit `false` hides. Settings that are pending or failed leave the client out.
  const hiding = new Set(
    ids.filter((_, index) => settings[index]?.data?.[FEATURES[kind]] === false),
  );
  // The doses and settings take no part in the combined state, so `doubled` and `hidden` can still
  // fill up after `isKnown` turns true.
  return {
    ...combineReads(current, closed),
    isKnown: Boolean(current.data && closed.data),
    missing,
    effects: {
      uncontracted: clients.filter((client) => !given.includes(client)),
      holders: given.filter((client) => !missing.includes(client)),
      ending: kind === 'nutrition' ? following : [],
      goingOn: kind === 'workout' ? following : [],
      doubled: missing.filter(({ id }) => doubled.data?.has(id)),
      hidden: missing.filter(({ id }) => hiding.has(id)),
    },
  };
}
