/*
 * A dialog that creates a meal schedule for one client and contract. The draft form holds the
 * values, mostly as the strings of their inputs, and they are converted only when saved. A
 * successful save closes the dialog.
 */
import { isDayKey } from '@shared/days/civil-day';
import { MEAL_TYPES } from '@shared/nutrition/meal-types';
import { useTranslation } from 'react-i18next';
import { FormButtons } from '@/components/form-buttons';
import { Dialog, Input, Select, Textarea } from '@/components/ui';
import { Checkbox } from '@/components/ui/checkbox';
import { RRuleEditor } from '@/components/ui/rrule';
import { useDraftForm } from '@/hooks/use-draft-form';
import { useCreateMealSchedule } from '../../hooks/use-meal-schedules';

interface CreateMealScheduleDialogProps {
  userId: string;
  contractId: string;
  /**
   * The day key that the date starts with, and the recurrence editor's fallback.
   */
  today: string;
  onClose: () => void;
}

export function CreateMealScheduleDialog({
  userId,
  contractId,
  today,
  onClose,
}: CreateMealScheduleDialogProps) {
  const { t } = useTranslation();
  const creation = useCreateMealSchedule();
  const { values, field, change, isDirty, isSaving, onSubmit } = useDraftForm({
    initial: {
      name: '',
      mealType: 'breakfast',
      date: today,
      time: '',
      servings: '1',
      rule: '',
      notes: '',
      reminds: false,
    },
    // False means that the field has no error. An empty servings field becomes 0 and unreadable
    // text NaN; negating "greater than 0" rejects both, where "at most 0" would let NaN pass. A
    // time is optional until a reminder is asked for.
    validate: ({ date, servings, time, reminds }) => ({
      date: !isDayKey(date) && t('nutrition.mealSchedule.form.dateInvalid'),
      servings: !(Number(servings) > 0) && t('nutrition.foodDb.amountInvalid'),
      time: reminds && !time && t('nutrition.mealSchedule.form.timeNeeded'),
    }),
    // Blank optional texts are stored as null rather than as empty strings. Closing hangs on the
    // mutation's success: if it rejects, onClose is skipped and the dialog stays open with what
    // was typed.
    save: (form) =>
      creation
        .mutateAsync({
          user_id: userId,
          client_contract_id: contractId,
          name: form.name.trim() || null,
          meal_type: form.mealType,
          scheduled_date: form.date,
          scheduled_time: form.time || null,
          servings: Number(form.servings),
          recurrence_rule: form.rule || null,
          reminder_enabled: form.reminds,
          notes: form.notes.trim() || null,
          is_completed: false,
        })
        .then(onClose),
    discard: onClose,
  });

  // Unsaved or saving input blocks casual dismissal, while the cancel button still calls onClose.
  // The form's noValidate leaves the checks to validate above, so its translated messages appear
  // instead of the browser's. While the date is incomplete, the recurrence editor counts from
  // today, because it needs a valid start day.
  return (
    <Dialog
      open
      title={t('nutrition.mealSchedule.create')}
      dismissable={!isDirty && !isSaving}
      onClose={onClose}
    >
      <form noValidate onSubmit={onSubmit} className="flex flex-col gap-4">
        <Input autoFocus label={t('nutrition.mealSchedule.form.name')} {...field('name')} />
        <div className="grid grid-cols-2 gap-4">
          <Select
            label={t('nutrition.mealSchedule.form.mealType')}
            options={MEAL_TYPES.map((value) => ({
              value,
              label: t(`nutrition.mealType.${value}`),
            }))}
            {...field('mealType')}
          />
          <Input
            type="number"
            min={0}
            step="any"
            label={t('nutrition.mealSchedule.form.servings')}
            {...field('servings')}
          />
          <Input type="date" label={t('nutrition.mealSchedule.form.date')} {...field('date')} />
          <Input type="time" label={t('nutrition.mealSchedule.form.time')} {...field('time')} />
        </div>
        <RRuleEditor
          compact
          collapsible
          value={values.rule}
          dtstart={isDayKey(values.date) ? values.date : today}
          onChange={(rule) => change({ rule })}
        />
        <Checkbox
          label={t('nutrition.mealSchedule.form.reminder')}
          checked={values.reminds}
          onChange={({ target }) => change({ reminds: target.checked })}
        />
        <Textarea label={t('common.notes')} {...field('notes')} />
        <FormButtons isSaving={isSaving} onCancel={onClose} />
      </form>
    </Dialog>
  );
}
