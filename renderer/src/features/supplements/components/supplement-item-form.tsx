/*
 * Edits one supplement of a plan or template: product, dose, schedule and comment, and in a plan
 * also times and category. `useDraftForm` holds the texts as typed, and the fields send their
 * changes back to it through `change`. The draft starts from the stored item, is checked by
 * `itemFormErrors` and goes to `onSubmit` together with its initial values. On each render the
 * typed dose is also parsed into the line that shows how a client will read it.
 */
import { parseUnitInput, SUPPLEMENT_UNIT_SUGGESTIONS } from '@shared/supplements/units';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { FormButtons } from '@/components/form-buttons';
import { Input } from '@/components/ui';
import { RRuleEditor, ScheduleSection } from '@/components/ui/rrule';
import { ScheduledTimesField } from '@/features/habits/components/scheduled-times-field';
import { useDraftForm } from '@/hooks/use-draft-form';
import type { PlanEditorMode } from '@/hooks/use-editor-tab-title';
import {
  doseLanguage,
  parseAmountInput,
  supplementDoseLine,
  unitInputText,
} from '../lib/dose-line';
import {
  DOSE_FIELDS,
  type DoseField,
  type ItemFormData,
  itemFormErrors,
  repeatsOf,
  scheduleSummary,
  toItemForm,
  withName,
  withTyped,
} from '../lib/item-form';
import type { EditorItemView } from '../lib/supplement-records';
import { completionsOf, SuggestionInput, SupplementNameCombobox } from './suggestion-input';

/**
 * Without `initialData` the form adds a new item. `onSubmit` gets the typed values and also those
 * the draft started from, so the caller can tell what has been changed.
 */
interface SupplementItemFormProps {
  initialData?: EditorItemView | undefined;
  mode: PlanEditorMode;
  knownCategories: readonly string[];
  firstDay: string | null;
  lastDay: string | null | undefined;
  saveBlocked: boolean;
  onSubmit: (values: ItemFormData, initial: ItemFormData) => Promise<void>;
  onCancel: () => void;
}

/**
 * Name, brand and dose belong together: 400 mg typed for one product or amount may be wrong for
 * another. The group goes into both `shared` and `joined` below, so a stored change to one part
 * counts as a conflict even if another part was edited. The rule and the times are only joined,
 * and the comment is only shared.
 */
const PRODUCT = ['name', 'brand', ...DOSE_FIELDS] as const;

/**
 * One field takes the focus when the form opens. For a new item it is the name, for a stored one
 * the dose: with no amount but a strength of "300 mg" it is the strength, and in the other cases,
 * also when both are empty, the amount.
 */
export function SupplementItemForm({
  initialData,
  mode,
  knownCategories,
  firstDay,
  lastDay,
  saveBlocked,
  onSubmit,
  onCancel,
}: SupplementItemFormProps) {
  const { t, i18n } = useTranslation();
  // It stays that of what is typed: in another one, the same stored dose would read as a changed one.
  const [language] = useState(doseLanguage(i18n.language));
  const form = useDraftForm({
    initial: toItemForm(initialData, language),
    shared: ['comment', ...PRODUCT],
    joined: [...PRODUCT, 'rruleString', 'scheduledTimes'],
    validate: (typed) => itemFormErrors(typed, t),
    save: onSubmit,
    discard: onCancel,
  });
  const { values, change } = form;
  // Binds a field of the draft to its label. Brand and comment use the result as it is; the other
  // fields set their own `onChange` after the spread, and that order is what lets theirs win.
  const field = (name: DoseField | 'name' | 'brand' | 'category' | 'comment') => ({
    ...form.field(name),
    label: t(`supplements.editor.${name}`),
  });
  // Typing in a dose field passes through `withTyped`, which gets all current values along with
  // the new text. A plain `change({ [name]: text })` would go round it.
  const type = (name: DoseField, text: string) => change(withTyped(values, name, text));
  // Taken from the stored item and not from the draft, since the form offers no way to change
  // these dates. Where they exist, a repeat rule is no longer required.
  const fixedDates = initialData?.fixedDates;
  // Rather than the name, whose suggestions would cover what is being edited.
  const dosedBy =
    initialData && (initialData.amount === null && initialData.dosage ? 'dosage' : 'amount');
  // The units are written in the language the form was opened in, the one its draft was built
  // with, and not in that of the interface, which may have changed since.
  const unitSuggestions = SUPPLEMENT_UNIT_SUGGESTIONS.map((unit) => unitInputText(unit, language));
  // The preview works with two languages. The typed amount is parsed in the one stored with the
  // values, so "2,5" typed in a German form stays two and a half after a switch to English, while
  // the finished line is written in the present language of the interface. If no line results, a
  // hint takes its place.
  const { line } = supplementDoseLine(
    {
      ...values,
      amount: parseAmountInput(values.amount, values.language),
      unit: parseUnitInput(values.unit),
    },
    doseLanguage(i18n.language),
  );

  return (
    <form
      aria-label={initialData?.name ?? t('supplements.editor.addItem')}
      onSubmit={form.onSubmit}
      className="flex max-w-160 flex-col gap-4 py-3"
    >
      <div className="grid grid-cols-[2fr_1fr] items-start gap-4">
        <SupplementNameCombobox
          {...field('name')}
          autoFocus={!initialData}
          // A correction of the name says nothing about what is taken.
          onChange={(name) => change(initialData ? { name } : withName(values, name))}
        />
        <Input {...field('brand')} />
      </div>
      <div>
        <div className="grid grid-cols-3 items-start gap-4">
          <Input
            {...field('amount')}
            autoFocus={dosedBy === 'amount'}
            inputMode="decimal"
            onChange={({ target }) => type('amount', target.value)}
          />
          <SuggestionInput
            {...field('unit')}
            suggestions={completionsOf(values.unit, unitSuggestions)}
            onChange={(text) => type('unit', text)}
          />
          <Input
            {...field('dosage')}
            autoFocus={dosedBy === 'dosage'}
            onChange={({ target }) => type('dosage', target.value)}
          />
        </div>
        <p className="mt-1 text-2xs text-foreground-muted">
          {line ? t('supplements.editor.clientReads', { line }) : t('supplements.editor.doseHint')}
        </p>
      </div>
      <ScheduleSection
        summary={scheduleSummary(t, values.rruleString, fixedDates, firstDay, lastDay)}
        times={values.scheduledTimes}
      >
        <RRuleEditor
          compact
          collapsible={false}
          required={!fixedDates}
          value={repeatsOf(values.rruleString, fixedDates)}
          dtstart={firstDay}
          lastDay={lastDay}
          dates={fixedDates}
          onChange={(rruleString) => change({ rruleString })}
        />
      </ScheduleSection>
      {mode === 'plan' && (
        <>
          <ScheduledTimesField
            value={values.scheduledTimes}
            caption={initialData && t('supplements.editor.newTimes')}
            texts={{
              none: t('supplements.editor.noDoseTimes'),
              time: (number) => t('supplements.editor.doseTime', { number }),
              add: t('supplements.editor.addDoseTime'),
              remove: t('supplements.editor.removeDoseTime'),
            }}
            onChange={(scheduledTimes) => change({ scheduledTimes })}
          />
          <div>
            <SuggestionInput
              {...field('category')}
              suggestions={completionsOf(values.category, knownCategories)}
              onChange={(category) => change({ category })}
            />
          </div>
        </>
      )}
      <Input {...field('comment')} />
      <FormButtons isSaving={form.isSaving} disabled={saveBlocked} onCancel={onCancel} />
    </form>
  );
}
