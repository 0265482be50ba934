/*
 * Reads and writes custom field definitions and the values that records hold for them. Definitions
 * come from the company's rows and values from the rows of one record; both are mapped to items
 * and memoized on the query's data. The form keeps the kinds of a definition as text, so create
 * and update split them into a list before sending. Saving a definition invalidates the custom
 * field queries, saving a value those of the values.
 */
import { derivedId } from '@shared/core/derived-id';
import type { TableRow } from '@shared/sdk/table-row';
import { useMemo } from 'react';
import { useEntityDelete } from '@/hooks/use-entity';
import { useIpcMutation } from '@/hooks/use-ipc-mutation';
import { type EntityUpdates, ipc } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { useAuthStore } from '@/stores/auth-store';
import {
  type CustomFieldEntityType,
  definitionAppliesTo,
  ENTITY_FIELD_BY_TYPE,
  splitTargets,
  toCustomFieldItem,
  toCustomFieldValueItem,
} from '../lib/custom-fields';
import type { CustomFieldFormData } from '../lib/task-forms';
import { queryState, useCompanyRows, useRowsWhere } from './use-company-rows';

/** `applies_to` is a list, which a query can't filter on; the kind is checked here. */
export function useCustomFieldDefinitions(appliesTo?: CustomFieldEntityType) {
  const query = useCompanyRows('customFieldDefinitions', 'order_index');
  const definitions = useMemo(
    () =>
      (query.data ?? [])
        .map(toCustomFieldItem)
        .filter((item) => !appliesTo || definitionAppliesTo(item, appliesTo)),
    [query.data, appliesTo],
  );
  return { definitions, ...queryState(query) };
}

export const useCreateCustomFieldDefinition = () =>
  useIpcMutation(
    (data: CustomFieldFormData) => {
      // Read when the mutation runs and not on render, so the company is the one signed in at that
      // moment.
      const { companyId } = useAuthStore.getState();
      return ipc.entity('customFieldDefinitions').create({
        ...data,
        applies_to: splitTargets(data.applies_to),
        organization_id: companyId ?? '',
      });
    },
    { invalidate: [queryKeys.customFields.all()] },
  );

type Updates = EntityUpdates<TableRow<'custom_field_definitions'>>;

interface DefinitionUpdate {
  readonly id: string;
  /** The kinds as a list, or as the form holds them. */
  readonly data: Updates;
  /**
   * Goes along as a third argument of the update, and is left out altogether when absent.
   */
  readonly lost?: Updates | undefined;
}

/**
 * The kinds are sent only if the update names them, so a new name alone leaves them as they are.
 * String() brings both forms to text before the split: ['a', 'b'] becomes 'a,b'.
 */
export const useUpdateCustomFieldDefinition = () =>
  useIpcMutation(
    ({ id, data: { applies_to, ...rest }, lost }: DefinitionUpdate) =>
      ipc.entity('customFieldDefinitions').update(
        id,
        {
          ...rest,
          ...(applies_to !== undefined && { applies_to: splitTargets(String(applies_to)) }),
        },
        ...(lost ? [lost] : []),
      ),
    { invalidate: [queryKeys.customFields.all()] },
  );

export const useDeleteCustomFieldDefinition = () => useEntityDelete('customFieldDefinitions');

/**
 * The kind of record decides which column is compared with entityId. Until the query has data, the
 * list is empty.
 */
export function useCustomFieldValues(entityId: string | null, entityType: CustomFieldEntityType) {
  const query = useRowsWhere('customFieldValues', ENTITY_FIELD_BY_TYPE[entityType], entityId);
  const values = useMemo(() => (query.data ?? []).map(toCustomFieldValueItem), [query.data]);
  return { values, ...queryState(query) };
}

export interface CustomFieldValueWrite {
  readonly fieldDefinitionId: string;
  readonly entityId: string;
  readonly entityType: CustomFieldEntityType;
  readonly value: string | number | boolean | string[] | null;
  /**
   * Decides between update and create; an empty id counts as none.
   */
  readonly existingValueId?: string | undefined;
}

/** Whoever fills an empty field makes the same row, or one of two people's values would be hidden. */
export const useSetCustomFieldValue = () =>
  useIpcMutation(
    async (write: CustomFieldValueWrite) => {
      const { userId } = useAuthStore.getState();
      const values = ipc.entity('customFieldValues');
      // Without a signed-in user, updated_by is left out and not overwritten with an empty value.
      const fields = { value: write.value, ...(userId && { updated_by: userId }) };
      // An update sends just these fields, since the row already names its definition and its
      // record. A new row needs both, and its id is derived from the two.
      return write.existingValueId
        ? values.update(write.existingValueId, fields)
        : values.create({
            ...fields,
            id: await derivedId(write.entityId, write.fieldDefinitionId),
            field_definition_id: write.fieldDefinitionId,
            [ENTITY_FIELD_BY_TYPE[write.entityType]]: write.entityId,
          });
    },
    { invalidate: [queryKeys.entity.all('customFieldValues')] },
  );
