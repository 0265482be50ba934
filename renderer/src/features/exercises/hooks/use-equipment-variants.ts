/*
 * Reads equipment variants, the machines of a piece of equipment, and turns them into lists,
 * labels and load units. useEquipmentVariants does the list read; both label hooks call it without
 * arguments and search its ordered list by id, so a label exists only once that read has data.
 * useLoadUnit instead reads one row by id, with a second query for a deleted one.
 */
import type { PagedResult } from '@shared/mirror/page-query';
import type { TableRow } from '@shared/sdk/table-row';
import { useTranslation } from 'react-i18next';
import { useEntityDetail, useEntityPageAdvanced } from '@/hooks/use-entity';
import { whereDeleted, whereEquals } from '@/lib/query/filters';
import { queryKeys } from '@/lib/query/keys';
import { refreshReads } from '@/lib/query/refresh-reads';
import { useQueryClient } from '@/lib/query/view-query';
import { machineLabel, orderedVariants } from '../lib/equipment-variants';

const BY_NAME = { offset: 0, limit: 500, orderBy: 'name', orderDir: 'ASC' } as const;

export interface EquipmentChoice {
  equipmentId?: string | null | undefined;
  /** Narrowed after the query, so that all rows of an editor share one. Empty means all. */
  equipmentIds?: Iterable<string> | undefined;
}

type VariantId = string | null | undefined;

const select = ({ items }: PagedResult<TableRow<'equipment_variants'>>) => orderedVariants(items);

export function useEquipmentVariants({ equipmentId, equipmentIds }: EquipmentChoice = {}) {
  const query = equipmentId
    ? { ...BY_NAME, filters: [whereEquals('equipment_id', equipmentId)] }
    : BY_NAME;
  const {
    data = [],
    isLoading,
    error,
  } = useEntityPageAdvanced('equipmentVariants', query, { allPages: true, select });
  // A given equipmentId has already narrowed the query, so equipmentIds is then ignored and the
  // set stays empty. Size 0 lets every row through. With equipmentIds of 'a' and 'b' and no
  // equipmentId, the whole list is read and only variants whose equipmentId is 'a' or 'b' remain.
  const wanted = new Set<string | null>(equipmentId ? [] : equipmentIds);
  const variants =
    wanted.size === 0 ? data : data.filter((variant) => wanted.has(variant.equipmentId));
  return { variants, isLoading, error };
}

/** What the loads on a machine are. Those of one that is gone stay in its unit. */
export function useLoadUnit(variantId: VariantId) {
  const machine = useEntityDetail('equipmentVariants', variantId).data;
  const gone = { filters: [whereEquals('id', variantId), whereDeleted] };
  // Only null starts the second query. While the detail is still undefined, as before its first
  // answer, nothing more is asked and the unit is undefined.
  const enabled = machine === null;
  const { data } = useEntityPageAdvanced('equipmentVariants', gone, { enabled });
  return (machine ?? data?.items[0])?.load_display_unit;
}

export function useEquipmentMachineLabels() {
  const { t } = useTranslation();
  const { variants } = useEquipmentVariants();
  const { data, isLoading } = useEntityPageAdvanced('brands', BY_NAME, { allPages: true });
  // Null for an id that isn't in the list, so also for an id whose variants haven't arrived yet.
  const machineFor = (variantId: VariantId) => {
    const variant = variants.find(({ id }) => id === variantId);
    return variant ? machineLabel(variant, data?.items ?? []) : null;
  };
  /** A placeholder's generated name was never chosen by anybody, so it is not shown. */
  const nameOf = (variantId: VariantId) => {
    const machine = machineFor(variantId);
    return machine && !machine.isPlaceholder
      ? machine.label
      : t('workouts.equipmentVariant.unknownMachine');
  };
  return { machineFor, nameOf, isLoading };
}

export function useEquipmentVariantLookup() {
  const cache = useQueryClient();
  const { variants } = useEquipmentVariants();
  return {
    variants,
    labelFor(variantId: VariantId): string | null {
      const variant = variants.find(({ id }) => id === variantId);
      if (!variant) return null;
      return variant.brand ? `${variant.brand} — ${variant.name}` : variant.name;
    },
    invalidate: () => refreshReads(cache, [queryKeys.entity.all('equipmentVariants')]),
  };
}
