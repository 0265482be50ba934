import type { TableRow } from '@shared/sdk/table-row';
import { useMemo } from 'react';
import { planStartDay } from '@/features/plans/lib/plan-list';
import { useClientDay } from '@/hooks/use-client-day';
import type { PlanEditorMode } from '@/hooks/use-editor-tab-title';
import { mergeWithLatest } from '@/lib/query/latest-row';
import type { ReadState } from '@/lib/query/read-state';
import type { itemPayload } from '../lib/item-form';
import { deleteSupplementRow } from '../lib/plan-writes';
import { type EditorItemView, toPlanItemView, toTemplateItemView } from '../lib/supplement-records';
import {
  useCreateSupplementPlanItem,
  useRefreshingWrite,
  useSupplementPlanDetail,
  useUpdateSupplementPlan,
  useUpdateSupplementPlanItem,
} from './use-supplement-plans';
import {
  useCreateSupplementTemplateItem,
  useSupplementTemplateDetail,
  useUpdateSupplementTemplate,
  useUpdateSupplementTemplateItem,
} from './use-supplement-templates';

/** A template has a name and a description, a plan only notes. */
export interface EditorHeader {
  readonly name?: string;
  readonly description?: string;
  readonly notes?: string;
}

type ItemFields = ReturnType<typeof itemPayload>;

/** A template or a plan, as the one editor reads and writes it. */
export interface EditorRecord {
  readonly id: string;
  readonly mode: PlanEditorMode;
  readonly read: ReadState & { readonly readAt: number };
  /** Null until it has been read, and once it is gone. */
  readonly stored: { readonly name: string; readonly items: readonly EditorItemView[] } | null;
  readonly header: EditorHeader | undefined;
  /** The day from which the items' rules count. */
  readonly firstDay: string | null;
  readonly lastDay?: string | null | undefined;
  saveHeader(edited: EditorHeader, saved: EditorHeader): Promise<unknown>;
  createItem(fields: ItemFields): Promise<unknown>;
  updateItem(
    id: string,
    versions: readonly [own: ItemFields, base: ItemFields],
    fieldsOf: (item: EditorItemView) => ItemFields,
  ): Promise<unknown>;
  deleteItem(id: string): Promise<unknown>;
}

export function useTemplateRecord(id: string): EditorRecord {
  const { template, ...read } = useSupplementTemplateDetail(id);
  const update = useUpdateSupplementTemplate().mutateAsync;
  const createItem = useCreateSupplementTemplateItem().mutateAsync;
  const updateItem = useUpdateSupplementTemplateItem().mutateAsync;
  const refreshing = useRefreshingWrite('supplementTemplateItems');
  return {
    id,
    mode: 'template',
    read,
    stored: template,
    header: useMemo(
      () =>
        template ? { name: template.name, description: template.description ?? '' } : undefined,
      [template],
    ),
    firstDay: null,
    async saveHeader(edited, saved) {
      const columnsOf = ({
        name,
        description,
      }: TableRow<'supplement_templates'> | EditorHeader) => ({
        name: name ?? '',
        description: description || null,
      });
      const versions = [columnsOf(edited), columnsOf(saved)] as const;
      const edit = await mergeWithLatest('supplementTemplates', id, versions, columnsOf);
      if (edit) await update({ id, ...edit });
    },
    createItem: (fields) => createItem({ ...fields, template_id: id }),
    async updateItem(itemId, versions, fieldsOf) {
      const edit = await mergeWithLatest('supplementTemplateItems', itemId, versions, (row) =>
        fieldsOf(toTemplateItemView(row)),
      );
      if (edit) await updateItem({ id: itemId, ...edit });
    },
    deleteItem: (itemId) => refreshing(deleteSupplementRow('supplementTemplateItems', itemId)),
  };
}

export function usePlanRecord(id: string) {
  const { plan, ...read } = useSupplementPlanDetail(id);
  const { timezone } = useClientDay(plan?.userId);
  const update = useUpdateSupplementPlan().mutateAsync;
  const createItem = useCreateSupplementPlanItem().mutateAsync;
  const updateItem = useUpdateSupplementPlanItem().mutateAsync;
  const refreshing = useRefreshingWrite('supplementPlanItems');
  return {
    id,
    mode: 'plan',
    read,
    stored: plan,
    header: useMemo(() => (plan ? { notes: plan.notes ?? '' } : undefined), [plan]),
    firstDay: planStartDay(plan?.startDate, plan?.assignedAt, timezone),
    lastDay: plan?.endDate,
    async saveHeader(edited, saved) {
      const columnsOf = ({ notes }: TableRow<'supplement_plans'> | EditorHeader) => ({
        notes: notes || null,
      });
      const versions = [columnsOf(edited), columnsOf(saved)] as const;
      const edit = await mergeWithLatest('supplementPlans', id, versions, columnsOf);
      if (edit) await update({ id, ...edit });
    },
    createItem: (fields) => createItem({ ...fields, plan_id: id }),
    async updateItem(itemId, versions, fieldsOf) {
      const edit = await mergeWithLatest('supplementPlanItems', itemId, versions, (row) =>
        fieldsOf(toPlanItemView(row)),
      );
      if (edit) await updateItem({ id: itemId, ...edit });
    },
    deleteItem: (itemId) => refreshing(deleteSupplementRow('supplementPlanItems', itemId)),
  } satisfies EditorRecord;
}

export const isBlocked = ({ stored, read }: EditorRecord): boolean =>
  !stored || read.error !== null;
