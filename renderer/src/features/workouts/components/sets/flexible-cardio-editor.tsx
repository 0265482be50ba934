/*
 * Edits the flexible cardio part of a prescription: which activities may be chosen and how many
 * sessions a week are the goal. The values are read from `extras` on each render, and a change
 * goes up through `onChange`, so the parent has to pass the new extras back down for it to show.
 * No separate flag says whether the feature is on: the switch is on while at least one activity is
 * chosen. For that reason the last ticked box is disabled, since clearing it would turn the switch
 * off and hide the list.
 */
import type { UnknownRecord } from '@shared/core/guards';
import { catalogLanguage } from '@shared/training/activity-catalogue';
import { ACTIVITY_TYPES } from '@shared/training/activity-types';
import type { ExercisePrescription } from '@shared/training/prescription';
import { useId, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Badge, InlineSelect, Switch } from '@/components/ui';
import { Checkbox } from '@/components/ui/checkbox';
import {
  type FlexibleCardio,
  initialChoices,
  readFlexibleCardio,
  WEEKLY_GOALS,
  withFlexibleCardio,
} from '../../lib/flexible-cardio';
import { EntrySection } from '../entry-action';

interface FlexibleCardioEditorProps {
  prescription: ExercisePrescription;
  activityType: string | null | undefined;
  /**
   * Gets the result for `extras` as a whole, not just the field that changed.
   */
  onChange: (extras: UnknownRecord) => void;
}

/** A child of `SetEditorInline`. */
export function FlexibleCardioEditor({
  prescription: { extras },
  activityType,
  onChange,
}: FlexibleCardioEditorProps) {
  const { t, i18n } = useTranslation();
  // Links the label to the switch with an id that stays unique when several editors are on the
  // page.
  const switchId = useId();
  // Kept here rather than in the section, which is unmounted while the switch is off. A section
  // that was open is open again when the switch is turned back on.
  const [open, setOpen] = useState(false);
  const current = readFlexibleCardio(extras);
  const { choices } = current;
  // Lays the changed field over the current values, so picking a goal of 3 keeps the chosen
  // activities, and switching off keeps the weekly goal in what is passed on. The goal's select
  // works with strings, and its “0” arrives here as the number 0, meaning no goal.
  const change = (next: Partial<FlexibleCardio>) =>
    onChange(withFlexibleCardio(extras, { ...current, ...next }));
  return (
    <>
      {choices.length > 0 && (
        <EntrySection
          title={t('flexibleCardio.allowed')}
          badge={<Badge>{choices.length}</Badge>}
          open={open}
          onToggle={setOpen}
        >
          <div className="grid grid-cols-[repeat(auto-fill,minmax(180px,1fr))] gap-x-3 gap-y-1">
            {ACTIVITY_TYPES.map(({ key, ...names }) => (
              <Checkbox
                key={key}
                label={names[catalogLanguage(i18n.language)]}
                checked={choices.includes(key)}
                disabled={choices.length === 1 && choices.includes(key)}
                onChange={({ target }) =>
                  change({
                    choices: target.checked
                      ? [...choices, key]
                      : choices.filter((each) => each !== key),
                  })
                }
              />
            ))}
          </div>
        </EntrySection>
      )}
      <div className="ml-auto flex items-center gap-2 text-2xs text-foreground-muted">
        <Switch
          id={switchId}
          checked={choices.length > 0}
          onCheckedChange={(on) => change({ choices: on ? initialChoices(activityType) : [] })}
        />
        <label htmlFor={switchId} title={t('flexibleCardio.hint')} className="mr-2">
          {t('flexibleCardio.title')}
        </label>
        {t('flexibleCardio.weekly')}
        <InlineSelect
          aria-label={t('flexibleCardio.weekly')}
          value={String(current.weeklySessions)}
          options={[
            { value: '0', label: t('flexibleCardio.noGoal') },
            ...WEEKLY_GOALS.map((goal) => ({ value: String(goal), label: `${goal} ×` })),
          ]}
          onChange={({ target }) => change({ weeklySessions: Number(target.value) })}
          className="w-24"
        />
      </div>
    </>
  );
}
