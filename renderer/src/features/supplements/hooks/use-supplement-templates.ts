/*
 * Reads and writes supplement templates and their items, as the counterpart of the plan hooks. The
 * detail joins the template's row with its items and yields null until both are there. Apart from
 * creating a template, the writes share one silent setting, which leaves the wording of a failure
 * to the screen.
 */
import { useMemo } from 'react';
import { childrenOf } from '@/features/plans/lib/children-of';
import { useCompletePlanRows } from '@/hooks/use-complete-plan-rows';
import {
  useEntityCreate,
  useEntityDelete,
  useEntityDetail,
  useEntityUpdate,
} from '@/hooks/use-entity';
import type { LibraryListOptions } from '@/hooks/use-library-page-scope';
import { useLibraryTemplates } from '@/hooks/use-library-templates';
import { fileNewTemplate } from '@/lib/library/file-new-template';
import { combineReads } from '@/lib/query/read-state';
import { SUPPLEMENT_LIBRARY } from '../lib/supplement-library';
import {
  type SupplementTemplateDetail,
  toTemplateItemView,
  toTemplateListItem,
} from '../lib/supplement-records';

/** The screens word their own failures. */
export const SILENT = { meta: { silent: true } } as const;

export const useSupplementTemplates = (search = '', options?: LibraryListOptions) =>
  useLibraryTemplates(SUPPLEMENT_LIBRARY, search, options);

/**
 * Accepts an undefined id, for which the read of the items is switched off.
 */
export function useSupplementTemplateDetail(templateId: string | undefined) {
  const row = useEntityDetail('supplementTemplates', templateId);
  const rows = useCompletePlanRows(
    'supplementTemplateItems',
    childrenOf('template_id', templateId, 'name'),
    Boolean(templateId),
  );
  const template = useMemo((): SupplementTemplateDetail | null => {
    // Null covers three states: still loading, failed without data, and gone. The read state
    // returned beside it tells them apart.
    if (!row.data || !rows.data) return null;
    const items = rows.data.items.map(toTemplateItemView);
    const createdBy = row.data.created_by ?? null;
    // The later properties win over the list item's, so the count always equals the number of
    // items read.
    return { ...toTemplateListItem(row.data), createdBy, items, itemCount: items.length };
  }, [row.data, rows.data]);
  // readAt follows the template's own row, which holds the header, and not its items.
  return { ...combineReads(row, rows), template, readAt: row.dataUpdatedAt };
}

export const useCreateSupplementTemplate = () =>
  useEntityCreate('supplementTemplates', {
    // Filing runs on its own: void returns nothing to the mutation, so creating doesn't wait for
    // it.
    onSuccess: ({ id }) => void fileNewTemplate('supplement', id),
  });
export const useUpdateSupplementTemplate = () => useEntityUpdate('supplementTemplates', SILENT);
/** Leaves the items, so that the recycle bin restores the template whole. */
export const useDeleteSupplementTemplate = () => useEntityDelete('supplementTemplates', SILENT);
/**
 * Sends the fields as given; the caller has to add the template_id that ties the item to its
 * template.
 */
export const useCreateSupplementTemplateItem = () =>
  useEntityCreate('supplementTemplateItems', SILENT);
export const useUpdateSupplementTemplateItem = () =>
  useEntityUpdate('supplementTemplateItems', SILENT);
