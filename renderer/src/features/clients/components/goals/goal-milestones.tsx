/*
 * Lists a goal's milestones with controls to tick and delete them, and adds new ones through an
 * inline form. Rows write straight through the update and delete mutations, while the inline form
 * keeps a draft until it is submitted. The two swap on isAdding, which the parent owns. When the
 * form unmounts, it looks in the query cache to see whether its goal has gone and, if so, offers
 * the typed text back to the user.
 */
import { finiteOrNull } from '@shared/core/numbers';
import { hasPassed, isRaceGoal } from '@shared/goals/progress';
import type { TableRow } from '@shared/sdk/table-row';
import { useEffect, useEffectEvent } from 'react';
import { useTranslation } from 'react-i18next';
import { FormButtons } from '@/components/form-buttons';
import { Badge, Button, Input, UIcon } from '@/components/ui';
import { Checkbox } from '@/components/ui/checkbox';
import { RemoveButton } from '@/components/ui/remove-button';
import { useDraftForm } from '@/hooks/use-draft-form';
import { useEntityCreate, useEntityDelete, useEntityUpdate } from '@/hooks/use-entity';
import { useTypedUnits, useUnitSystem } from '@/hooks/use-unit-system';
import { wordsIn } from '@/lib/editors/words-in';
import { formatCalendarDate, formatMetricValue, NO_VALUE, unitScale } from '@/lib/format';
import { queryKeys } from '@/lib/query/keys';
import { useQueryClient } from '@/lib/query/view-query';
import { offerWords } from '@/stores/unsaved-words';
import { type Goal, goalStep, goalValues } from '../../lib/goal-form';

interface GoalMilestonesProps {
  goal: Goal;
  milestones: readonly TableRow<'goal_milestones'>[];
  /**
   * While true, the form stands in place of the add button. The form's onClose sets it back to
   * false.
   */
  isAdding: boolean;
  setAdding: (isAdding: boolean) => void;
}

/**
 * A row's tick and its reached badge are independent: the tick is the saved completed flag, the
 * badge is worked out from the goal by hasPassed. A milestone can thus show as reached while still
 * unticked. The target amount is left out for race goals and when it isn't a finite number.
 */
export function GoalMilestones({ goal, milestones, isAdding, setAdding }: GoalMilestonesProps) {
  const { t } = useTranslation(undefined, { keyPrefix: 'clients.goals' });
  const units = useUnitSystem();
  const update = useEntityUpdate('goalMilestones');
  const remove = useEntityDelete('goalMilestones');
  return (
    <div>
      {milestones.map(({ id, description, completed, target_value, target_date }) => (
        <div key={id} className="flex h-8 items-center gap-2">
          <Checkbox
            aria-label={`${t(completed ? 'markIncomplete' : 'markComplete')}: ${description}`}
            checked={Boolean(completed)}
            onChange={() => update.mutate({ id, updates: { completed: !completed } })}
          />
          <span className={completed ? 'truncate text-foreground-muted line-through' : 'truncate'}>
            {description}
          </span>
          {finiteOrNull(target_value) !== null && !isRaceGoal(goal) && (
            <span className="figures shrink-0 text-foreground-muted">
              @ {formatMetricValue(target_value, goal.unit, 1, NO_VALUE, units)}
            </span>
          )}
          {hasPassed(goal, target_value) && <Badge variant="success">{t('reached')}</Badge>}
          <span className="figures ml-auto text-2xs text-foreground-subtle">
            {formatCalendarDate(target_date, '')}
          </span>
          <RemoveButton
            icon="trash"
            label={`${t('deleteMilestone')}: ${description}`}
            onClick={() => remove.mutate(id)}
          />
        </div>
      ))}
      {isAdding ? (
        <AddMilestoneForm goal={goal} onClose={() => setAdding(false)} />
      ) : (
        <Button variant="ghost" size="sm" className="-ml-2" onClick={() => setAdding(true)}>
          <UIcon name="plus" size={14} />
          {t('addMilestone')}
        </Button>
      )}
    </div>
  );
}

function AddMilestoneForm({ goal, onClose }: { goal: Goal; onClose: () => void }) {
  const { t } = useTranslation();
  const units = useTypedUnits();
  // The user types in the unit this scale describes, and its toStored turns the amount into the
  // stored unit on save. Its label also goes into the placeholder, so the hint and the conversion
  // agree.
  const unit = unitScale(goal.unit, units);
  // Closing hangs on the mutation's success, so a failed create leaves the form and its draft in
  // place, with an alert shown below the fields.
  const create = useEntityCreate('goalMilestones', { onSuccess: onClose, meta: { silent: true } });
  const { field, onSubmit, isSaving, values } = useDraftForm({
    initial: { description: '', value: '', date: '' },
    // A description of nothing but spaces is refused, matching the trim on save. The amount and
    // the date may stay blank.
    validate: ({ description }) => ({
      description: !description.trim() && t('clients.goals.descBlank'),
    }),
    // Blank amounts and dates are stored as null. The test is on the text, so a typed "0" is
    // truthy and is saved as a zero target, whereas "" becomes null and is never turned into 0 by
    // Number.
    save: ({ description, value, date }) =>
      create.mutateAsync({
        goal_id: goal.id,
        description: description.trim(),
        target_value: value ? unit.toStored(Number(value)) : null,
        target_date: date || null,
        completed: false,
      }),
    discard: onClose,
  });
  const cache = useQueryClient();
  // An effect event sees the latest values and goal even though the effect below has no
  // dependencies. A plain closure from the first render would find the draft still empty.
  const leave = useEffectEvent(() => {
    // Read at the moment of unmounting rather than subscribed to, because what matters is whether
    // the goal is in the list right then.
    const goals = cache.getQueryData<readonly Goal[]>(queryKeys.clients.goals(goal.user_id));
    const words = wordsIn(values);
    // Saving or cancelling also unmounts the form, but then the goal is still listed, every gives
    // false and nothing is offered. An empty list gives true, so losing the last goal counts as
    // gone. With no cached list the result is undefined, and nothing is offered either.
    if (words && goals?.every(({ id }) => id !== goal.id))
      offerWords((t) => t('workouts.editor.entryGone', { name: goal.title }), words);
  });
  // A colleague who deletes the goal takes this form along.
  useEffect(() => () => leave(), []);
  const described = t('clients.goals.milestoneDescPlaceholder');
  // A goal whose unit has no label gets the translated word for a value instead.
  const target = t('clients.goals.targetPlaceholder', {
    unit: unit.label || t('clients.goals.value'),
  });
  // Escape closes the form from any of its fields, except during a save, when closing would hide a
  // failure.
  return (
    <form
      noValidate
      onSubmit={onSubmit}
      onKeyDown={({ key }) => key === 'Escape' && !isSaving && onClose()}
      className="mt-1 grid grid-cols-[2fr_1fr_1fr] items-start gap-2"
    >
      <Input
        autoFocus
        aria-label={described}
        placeholder={described}
        maxLength={200}
        {...field('description')}
      />
      {!isRaceGoal(goal) && (
        <Input
          type="number"
          step={goalStep(goalValues(goal))}
          aria-label={target}
          placeholder={target}
          {...field('value')}
        />
      )}
      <Input type="date" aria-label={t('clients.goals.form.deadline')} {...field('date')} />
      {create.isError && (
        <p role="alert" className="col-span-full text-danger-ink">
          {t('common.saveFailed')}
        </p>
      )}
      <FormButtons submitLabel={t('clients.goals.add')} isSaving={isSaving} onCancel={onClose} />
    </form>
  );
}
