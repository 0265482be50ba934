/*
 * Renders the dialog in which a custom field is defined or changed. The values, their changes and
 * their errors live in the form hook, and this component binds inputs to it by field name. Text
 * inputs and selects take their props from `form.field`, while chips and checkboxes call
 * `form.change` with the one value that differs.
 */
import { useTranslation } from 'react-i18next';
import { Input, Select, Textarea } from '@/components/ui';
import { Checkbox } from '@/components/ui/checkbox';
import { FilterChip, FilterChips } from '@/components/ui/filter-chips';
import { toggled } from '@/lib/toggled';
import { useCustomFieldForm } from '../hooks/use-custom-field-form';
import {
  CUSTOM_FIELD_TARGETS,
  type CustomFieldEntityType,
  type CustomFieldItem,
  FIELD_TYPES,
  splitTargets,
} from '../lib/custom-fields';
import { FormDialog } from './form-dialog';

/** Null makes a new field, for `newFor` unless the user chooses something else. */
export function CustomFieldForm({
  opened,
  newFor,
  onClose,
}: {
  /**
   * An existing field to edit. It also turns `createLabel` into false, so the dialog gets the
   * label for creating just when this is null.
   */
  opened: CustomFieldItem | null;
  newFor: CustomFieldEntityType;
  onClose: () => void;
}) {
  const { t } = useTranslation();
  const form = useCustomFieldForm(opened, newFor, onClose);
  // The form keeps the targets as one text, such as "task, client", so they are split here for the
  // chips and joined with a comma again on each click. The chips have no place for an error, which
  // is why the one for `applies_to` is drawn below them by hand. The choices, by contrast, appear
  // only for the type `select`, and switching to another type hides them without clearing their
  // text here.
  const kinds = splitTargets(form.values.applies_to);
  return (
    <FormDialog
      createLabel={!opened && t('tasks.customFields.create')}
      form={form}
      onClose={onClose}
    >
      <Input label={t('common.name')} {...form.field('name')} />
      <Input
        label={t('tasks.customFields.key')}
        placeholder={form.keyIfEmpty}
        {...form.field('key')}
      />
      <Input label={t('common.description')} {...form.field('description')} />
      <Input label={t('tasks.customFields.group')} {...form.field('field_group')} />
      <Select
        label={t('common.type')}
        options={FIELD_TYPES.map((value) => ({
          value,
          label: t(`tasks.customFields.types.${value}`),
        }))}
        {...form.field('field_type')}
      />
      {form.values.field_type === 'select' && (
        <Textarea label={t('tasks.customFields.options')} {...form.field('options')} />
      )}
      <FilterChips className="mx-0 items-center">
        <span className="mr-2 text-2xs text-foreground-muted">
          {t('tasks.customFields.appliesTo')}
        </span>
        {CUSTOM_FIELD_TARGETS.map((kind) => (
          <FilterChip
            key={kind}
            pressed={kinds.includes(kind)}
            onClick={() => form.change({ applies_to: toggled(kinds, kind).join(', ') })}
          >
            {t(`tasks.customFields.targets.${kind}`)}
          </FilterChip>
        ))}
        {form.errorOf('applies_to') && (
          <p role="alert" className="w-full text-2xs text-danger-ink">
            {form.errorOf('applies_to')}
          </p>
        )}
      </FilterChips>
      <Checkbox
        label={t('tasks.customFields.required')}
        checked={form.values.is_required}
        onChange={({ target }) => form.change({ is_required: target.checked })}
      />
      <Checkbox
        label={t('tasks.customFields.visible')}
        checked={form.values.is_visible}
        onChange={({ target }) => form.change({ is_visible: target.checked })}
      />
    </FormDialog>
  );
}
