/*
 * Edits a contract template, or creates one when no template is passed. The values live in a draft
 * form that validates, saves and discards as a whole, and the nested goal list and custom fields
 * hand their changes back to it. Saving an existing template merges the edits with its latest
 * stored version, so changes made elsewhere since the form was opened can be taken into account.
 * The parent learns through callbacks whether there are unsaved edits and which id was saved.
 */
import type { V2ContractTemplate } from '@shared/contracts/contract-types';
import { asRecord } from '@shared/core/guards';
import { mergeDocuments } from '@shared/sdk/merge-documents';
import { useLayoutEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { AddRowButton, Button, Input, Textarea } from '@/components/ui';
import { RemoveButton } from '@/components/ui/remove-button';
import { CustomFieldGroups } from '@/features/tasks/components/custom-field-groups';
import { CustomFieldInput } from '@/features/tasks/components/custom-field-input';
import { useCustomFieldDefinitions } from '@/features/tasks/hooks/use-custom-fields';
import { fieldsFor } from '@/features/tasks/lib/custom-field-values';
import { useDraftForm } from '@/hooks/use-draft-form';
import { useCreateContractTemplate, useUpdateContractTemplate } from '../hooks/use-contracts';
import { seedText, type TemplateForm, templateBodyOf, templateFormOf } from '../lib/template-form';
import { EMPTY_GOAL_SEED, GoalSeedFields, isWholeSeed } from './goal-seed-fields';

interface ContractTemplateEditorProps {
  /** Absent for a new one. */
  template: V2ContractTemplate | undefined;
  onDirtyChange: (isDirty: boolean) => void;
  /**
   * Gets the id from the save result, which for a new template is the first time the parent learns
   * it.
   */
  onSaved: (id: string) => void;
  onDiscard: () => void;
}

const HEADING = 'border-hairline border-t pt-4 font-semibold';

export function ContractTemplateEditor({
  template,
  onDirtyChange,
  onSaved,
  onDiscard,
}: ContractTemplateEditorProps) {
  const { t } = useTranslation();
  const create = useCreateContractTemplate();
  const update = useUpdateContractTemplate();
  const fields = fieldsFor(useCustomFieldDefinitions().definitions, 'client_contract');
  const form = useDraftForm({
    initial: templateFormOf(template),
    shared: ['name', 'description'],
    // Each entry is either `false` or the message to show. The duration may be empty, meaning
    // open-ended, or a whole number from 1 to 99999 without a leading zero: '90' passes, while
    // '0', '090' and '100000' fail. One incomplete goal is enough to fail the whole list.
    validate: ({ name, duration, goals }) => ({
      name: !name.trim() && t('common.nameRequired'),
      duration: !/^([1-9]\d{0,4})?$/.test(duration) && t('contracts.templates.durationInvalid'),
      goals:
        !goals.every(({ seed }) => isWholeSeed(seed)) && t('contracts.templates.goalIncomplete'),
    }),
    async save(values, initial) {
      const saved = await (template
        ? update.mutateAsync({
            id: template.id,
            // Builds the body from whichever version it is given as `latest`, falling back to the
            // template this editor was rendered with.
            bodyOf(latest = template) {
              const bodyFrom = (form: TemplateForm) => templateBodyOf(latest, form, fields);
              // The stored version takes the same route through the form as the edits do, so all
              // three inputs to the merge have the same shape and differ only where values differ.
              const stored = bodyFrom(templateFormOf(latest));
              // A three-way merge: `initial` is what the form started from, which lets the user's
              // changes be told apart from changes in the stored version. If the user edits only
              // the name, the description still equals its initial value and doesn't count as an
              // edit.
              const merged = mergeDocuments(bodyFrom(values), bodyFrom(initial), stored, 'own');
              // Laying the result over the stored body keeps any key that the merge result lacks.
              return { ...stored, ...asRecord(merged) };
            },
          })
        : create.mutateAsync(templateBodyOf(undefined, values, fields)));
      onSaved(saved.id);
    },
    discard: onDiscard,
  });
  const { values, isDirty, isSaving, change } = form;
  // Runs before the browser paints, so the parent knows of unsaved edits by the time they are
  // visible. The callback should keep its identity between renders, or it is called again after
  // each one.
  useLayoutEffect(() => onDirtyChange(isDirty), [isDirty, onDirtyChange]);

  return (
    <form noValidate onSubmit={form.onSubmit} className="max-w-160 flex-1 basis-96">
      <fieldset disabled={isSaving} className="flex min-w-0 flex-col gap-4">
        <div className="grid grid-cols-[2fr_1fr] gap-4">
          <Input label={t('common.name')} autoFocus={!template} {...form.field('name')} />
          <Input
            label={t('contracts.templates.duration')}
            inputMode="numeric"
            placeholder={t('contracts.engagement.open')}
            {...form.field('duration')}
          />
        </div>
        <Textarea label={t('common.description')} rows={2} {...form.field('description')} />
        <h2 className={HEADING}>{t('contracts.detail.tabs.goals')}</h2>
        <GoalSeeds
          goals={values.goals}
          error={form.errorOf('goals')}
          onChange={(goals) => change({ goals })}
        />
        {fields.length > 0 && <h2 className={HEADING}>{t('customFields.title')}</h2>}
        <CustomFieldGroups fields={fields}>
          {(field) => {
            // Copies the other custom field texts along, because `change` is given the whole
            // `fields` object here. Typing and picking both end up in this function.
            const enter = (text: string) =>
              change({ fields: { ...values.fields, [field.id]: text } });
            return (
              <CustomFieldInput
                key={field.id}
                definition={field}
                input={{
                  value: seedText(template, values, field.id),
                  onChange: ({ target }) => enter(target.value),
                }}
                onPick={enter}
              />
            );
          }}
        </CustomFieldGroups>
        <Button
          type="submit"
          className="self-end"
          variant={isDirty ? 'primary' : 'secondary'}
          loading={isSaving}
          disabled={!isDirty}
        >
          {t('common.save')}
        </Button>
      </fieldset>
    </form>
  );
}

type Goals = TemplateForm['goals'];

interface GoalSeedsProps {
  goals: Goals;
  /**
   * One message for the whole list, passed to every row.
   */
  error: string | undefined;
  onChange: (goals: Goals) => void;
}

/**
 * Keeps no state of its own: editing, removing and adding each pass a new array to `onChange` and
 * leave the old one untouched. Rows are identified by `key`, not by position, so removing the
 * second of a, b, c leaves a and c with their own inputs. An edit keeps the row's key, since a new
 * one would remount the row and lose the focus.
 */
function GoalSeeds({ goals, error, onChange }: GoalSeedsProps) {
  const { t } = useTranslation();
  return (
    <>
      {goals.map(({ key, seed }, index) => (
        <div key={key} className="flex items-start gap-2">
          <GoalSeedFields
            seed={seed}
            error={error}
            onChange={(next) => onChange(goals.with(index, { key, seed: next }))}
          />
          <RemoveButton
            type="button"
            className="mt-6"
            icon="trash"
            label={t('contracts.detail.detachGoal')}
            onClick={() => onChange(goals.toSpliced(index, 1))}
          />
        </div>
      ))}
      <AddRowButton
        onClick={() => onChange([...goals, { key: crypto.randomUUID(), seed: EMPTY_GOAL_SEED }])}
      >
        {t('contracts.detail.attachGoal')}
      </AddRowButton>
    </>
  );
}
