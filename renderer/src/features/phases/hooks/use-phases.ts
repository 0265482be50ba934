import { compareText } from '@shared/core/compare-text';
import { useMemo } from 'react';
import { useClientDay } from '@/hooks/use-client-day';
import { entityPageQuery, useEntityDetail } from '@/hooks/use-entity';
import type { LibraryListOptions } from '@/hooks/use-library-page-scope';
import { useLibraryTemplates } from '@/hooks/use-library-templates';
import { whereEquals } from '@/lib/query/filters';
import type { Id } from '@/lib/query/keys/key';
import { useQuery } from '@/lib/query/view-query';
import { PHASE_LIBRARY } from '../lib/phase-library';
import { phaseBuckets, toPhaseCardVM } from '../lib/phase-records';

export const phasesQuery = (ownerProfileId: Id) =>
  entityPageQuery(
    'phases',
    {
      filters: [whereEquals('user_id', ownerProfileId)],
      orderBy: 'start_date',
      orderDir: 'DESC',
      limit: 200,
    },
    true,
  );

/** Latest start first, and sorted into buckets on the owner's own calendar. */
export function usePhasesForUser(ownerProfileId: Id) {
  const { today } = useClientDay(ownerProfileId);
  const { data, isLoading, isFetching, error, refetch } = useQuery({
    ...phasesQuery(ownerProfileId),
    enabled: Boolean(ownerProfileId),
  });
  const lists = useMemo(() => {
    const phases = (data?.items ?? [])
      .filter((row) => !row.is_template)
      .map(toPhaseCardVM)
      // Of two that begin on one day, every computer and every figure takes the same for the current.
      .sort((a, b) => compareText(b.startDate, a.startDate) || compareText(a.id, b.id));
    return { phases, buckets: phaseBuckets(phases, today) };
  }, [data, today]);
  return { ...lists, isLoading, isFetching, error, refetch };
}

/** Phases may overlap: the one that started last counts. */
export function useCurrentPhase(ownerProfileId: Id) {
  const { buckets, isLoading, error } = usePhasesForUser(ownerProfileId);
  return { phase: buckets.active[0] ?? null, isLoading, error };
}

/** The signed-in member's own templates, not the company's. */
export const usePhaseTemplates = (search = '', options: LibraryListOptions = {}) =>
  useLibraryTemplates(PHASE_LIBRARY, search, options);

export function usePhaseDetail(id: Id) {
  const { data: raw = null, isLoading, isFetching, error, refetch } = useEntityDetail('phases', id);
  const phase = useMemo(() => raw && toPhaseCardVM(raw), [raw]);
  return { phase, raw, isLoading, isFetching, error, refetch };
}
