/*
 * Gives templates and plans one common shape, so that a single editor can read and write either.
 * Each hook combines the detail read with the update, create and delete calls for its tables and
 * turns form values into columns. Edits go through writeEdit with two versions, the user's own and
 * the one it started from, plus a function that brings a stored row into the same columns. Deletes
 * run outside the mutations and are therefore wrapped in a refresh.
 */
import type { TableRow } from '@shared/sdk/table-row';
import { useMemo } from 'react';
import { planStartDay } from '@/features/plans/lib/plan-list';
import { useClientDay } from '@/hooks/use-client-day';
import type { PlanEditorMode } from '@/hooks/use-editor-tab-title';
import type { EntityUpdate } from '@/hooks/use-entity';
import { writeEdit } from '@/lib/query/latest-row';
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
  /**
   * All optional, because a record fills only the fields of its own mode; the others stay
   * undefined and are not written.
   */
  readonly name?: string;
  readonly description?: string;
  readonly notes?: string;
}

type ItemFields = ReturnType<typeof itemPayload>;

/** A template or a plan, as the one editor reads and writes it. */
export interface EditorRecord {
  readonly id: string;
  readonly mode: PlanEditorMode;
  /**
   * The header draft receives readAt together with the header value, as the time at which that
   * value was read.
   */
  readonly read: ReadState & { readonly readAt: number };
  /** Null until it has been read, and once it is gone. */
  readonly stored: { readonly name: string; readonly items: readonly EditorItemView[] } | null;
  /**
   * Undefined until the record has been read, which differs from a header whose texts are empty.
   */
  readonly header: EditorHeader | undefined;
  /** The day from which the items' rules count. */
  readonly firstDay: string | null;
  /**
   * Only a plan sets it, from its end date.
   */
  readonly lastDay?: string | null | undefined;
  /**
   * Takes the whole header twice, as typed and as last saved, and not just the changed field.
   */
  saveHeader(edited: EditorHeader, saved: EditorHeader): Promise<unknown>;
  createItem(fields: ItemFields): Promise<unknown>;
  /**
   * The base is what the form showed when it was opened. fieldsOf has to build its result just as
   * the two versions were built, or a row that nobody touched would look changed.
   */
  updateItem(
    id: string,
    versions: readonly [own: ItemFields, base: ItemFields],
    fieldsOf: (item: EditorItemView) => ItemFields,
  ): Promise<unknown>;
  deleteItem(id: string): Promise<unknown>;
}

/**
 * Turns a mutation that takes one object into the positional form that writeEdit calls. The
 * optional third argument carries the values of an edit that was not applied.
 */
const writerOf =
  <Row>(save: (edit: EntityUpdate<Row>) => Promise<unknown>) =>
  (id: string, updates: EntityUpdate<Row>['updates'], lost?: EntityUpdate<Row>['lost']) =>
    save({ id, updates, lost });

/**
 * The header is memoized on the template, so it remains the same object until a read brings a new
 * one.
 */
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
    // The same conversion serves the draft and the stored row. An empty description becomes null
    // in both: { name: 'Winter', description: '' } gives { name: 'Winter', description: null }.
    // Otherwise a stored null and an untouched empty field would count as different.
    saveHeader(edited, saved) {
      const columnsOf = (header: TableRow<'supplement_templates'> | EditorHeader) => ({
        name: header.name ?? '',
        description: header.description || null,
      });
      const versions = [columnsOf(edited), columnsOf(saved)] as const;
      return writeEdit('supplementTemplates', id, versions, columnsOf, writerOf(update));
    },
    // The template's id comes after the spread, so it wins over anything in the fields.
    createItem: (fields) => createItem({ ...fields, template_id: id }),
    updateItem(itemId, versions, fieldsOf) {
      // A row goes through the view and the form's own conversion before it is compared, so
      // differences of mere notation disappear.
      const columnsOf = (row: TableRow<'supplement_template_items'>) =>
        fieldsOf(toTemplateItemView(row));
      const write = writerOf(updateItem);
      return writeEdit('supplementTemplateItems', itemId, versions, columnsOf, write);
    },
    // The delete has already started when refreshing receives its promise; refreshing only adds
    // the wait for the reads.
    deleteItem: (itemId) => refreshing(deleteSupplementRow('supplementTemplateItems', itemId)),
  };
}

/**
 * The result is checked with satisfies instead of an annotated return type. This keeps the full
 * plan type of stored, from which the editor takes the client and the contract.
 */
export function usePlanRecord(id: string) {
  const { plan, ...read } = useSupplementPlanDetail(id);
  // The first day is worked out in the client's time zone, not the trainer's. Until the plan is
  // read there is no client id to look it up with.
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
    firstDay: planStartDay(plan?.startDate, plan?.createdAt, timezone),
    lastDay: plan?.endDate,
    // Only the notes become a column, so saving a plan's header can't touch its name. Emptied
    // notes are stored as null.
    saveHeader(edited, saved) {
      const columnsOf = ({ notes }: TableRow<'supplement_plans'> | EditorHeader) => ({
        notes: notes || null,
      });
      const versions = [columnsOf(edited), columnsOf(saved)] as const;
      return writeEdit('supplementPlans', id, versions, columnsOf, writerOf(update));
    },
    createItem: (fields) => createItem({ ...fields, plan_id: id }),
    updateItem(itemId, versions, fieldsOf) {
      // An item stored with the time '08:00:00' and a form holding '08:00' must end up equal here,
      // or each save would look like a conflict.
      const columnsOf = (row: TableRow<'supplement_plan_items'>) => fieldsOf(toPlanItemView(row));
      return writeEdit('supplementPlanItems', itemId, versions, columnsOf, writerOf(updateItem));
    },
    deleteItem: (itemId) => refreshing(deleteSupplementRow('supplementPlanItems', itemId)),
  } satisfies EditorRecord;
}

/**
 * Guards writes: an edit needs a record that is present and whose last read did not fail. Loading
 * alone doesn't block, so a refetch in the background leaves saving possible.
 */
export const isBlocked = ({ stored, read }: EditorRecord): boolean =>
  !stored || read.error !== null;
