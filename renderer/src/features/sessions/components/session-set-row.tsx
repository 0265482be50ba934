import { joinFacts } from '@shared/text/join-facts';
import { isLiveSetNewPr } from '@shared/training/personal-records';
import { describePlannedMetrics } from '@shared/training/planned-metrics';
import {
  isVideoRequested,
  SET_TYPE_BADGE_VARIANT,
  sessionSetNotesUpdate,
  sessionSetTypeUpdate,
} from '@shared/training/session-sets';
import { resolveItemDisplayStatus } from '@shared/training/session-status';
import { toSessionSetView } from '@shared/training/session-views';
import type { SetPrescription } from '@shared/training/set-prescription';
import { getSetType } from '@shared/training/set-types';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Badge, Button, Input, UIcon } from '@/components/ui';
import { useUnitSystem } from '@/hooks/use-unit-system';
import { enumLabel } from '@/lib/enum-label';
import { formatUpTo, kgToDisplayWeight, NO_VALUE, weightUnitLabel } from '@/lib/format';
import type { SessionWriter } from '../hooks/use-session-tracker';
import { useSetDraft } from '../hooks/use-set-draft';
import { changeSet, removeSet, type SetChange, type SetRow } from '../lib/session-writes';
import { completionUpdate, fieldUpdate, readField, setFields } from '../lib/set-fields';
import { MediaOverlay } from './media-overlay';
import { SessionStatusBadge } from './session-status-badge';
import { SetFieldInput } from './set-field-input';
import { SetFlagChip } from './set-flag-chip';

const TYPE_CHIPS = [
  ['warmup', 'flame'],
  ['amrap', 'infinity'],
  ['dropset', 'trending-down'],
  ['rest_pause', 'pause'],
  ['failure', 'lightning'],
] as const;
/** The note's key in the draft; no metric key holds a colon. */
const NOTE = ':note';

const figure = (value: number | null) => (value === null ? '' : formatUpTo(value, 2));

/** What the page hands to every set row. */
export interface SetRowContext {
  sessionId: string;
  baseline: number | undefined;
  isActivity: boolean;
  isFinished: boolean;
  write: SessionWriter;
  onRest: (seconds: number) => void;
  /** Null while the recorder is open for some set. */
  onRecord: ((set: SetRow) => void) | null;
}

interface SessionSetRowProps extends SetRowContext {
  row: SetRow;
  planSet: SetPrescription | null;
  isNext: boolean;
}

export function SessionSetRow({
  sessionId,
  row,
  planSet,
  baseline,
  isActivity,
  isFinished,
  isNext,
  write,
  onRest,
  onRecord,
}: SessionSetRowProps) {
  const { t } = useTranslation();
  const [opened, setOpened] = useState<'note' | 'player' | null>(null);
  const set = toSessionSetView({
    ...row,
    is_amrap: row.is_amrap ?? planSet?.isAmrap ?? false,
    is_rest_pause: row.is_rest_pause ?? planSet?.isRestPause ?? false,
  });
  const units = useUnitSystem();
  const fields = setFields(row, isActivity, units);
  const fieldOf = (key: string) => fields.find((field) => field.key === key);
  const change = (how: SetChange) => write((show) => changeSet(sessionId, row.id, how, show));
  function parse(key: string, text: string | undefined) {
    const field = fieldOf(key);
    return field && text !== undefined ? readField(field, text) : undefined;
  }
  const draft = useSetDraft((key, text) => {
    if (key === NOTE) return () => sessionSetNotesUpdate(text);
    const value = parse(key, text);
    return value === undefined ? null : (stored) => fieldUpdate(stored, key, value);
  }, change);

  const status = resolveItemDisplayStatus(set.status, isFinished);
  const isOpen = !['completed', 'skipped', 'failed'].includes(status);
  const type = getSetType(set);
  const live = (key: string, stored: number | null) =>
    key in draft.typed ? (parse(key, draft.typed[key]) ?? null) : stored;
  const isRecord = isLiveSetNewPr(
    {
      ...set,
      actualReps: live('reps', set.actualReps),
      actualWeightKg: live('weight', set.actualWeightKg),
    },
    baseline,
  );
  const labelOf = (key: string, fallback: string) => enumLabel(t, 'metricField', key, fallback);
  const weight = fieldOf('weight');
  const planned = joinFacts(
    [figure(set.plannedReps), weight?.planned ? `${figure(weight.planned)} ${weight.unit}` : '']
      .filter(Boolean)
      .join(' × '),
    ...describePlannedMetrics(set.plannedMetrics, labelOf, (key, value, unit) => ({
      value: figure(fieldOf(key)?.planned ?? value),
      unit: fieldOf(key)?.unit ?? unit,
    })),
  );
  const name = t(`workouts.setEditor.${isActivity ? 'interval' : 'set'}.numbered`, {
    number: set.setNumber,
  });
  async function log(): Promise<boolean> {
    const isLogged = (await draft.commitAll()) && (await change(completionUpdate));
    if (isLogged) onRest(set.plannedRestSeconds ?? 0);
    return isLogged;
  }
  async function onEnter(key: string, input: HTMLInputElement): Promise<void> {
    if (!isOpen || isFinished) void draft.commit(key);
    else if ((await log()) && document.activeElement === input)
      input.closest('li')?.nextElementSibling?.querySelector('input')?.focus();
  }

  return (
    <li aria-label={name} className="grid grid-cols-[32px_1fr] border-hairline border-t py-2">
      <span className="figures leading-8 text-foreground-muted">{set.setNumber}</span>
      <div className="min-w-0 space-y-1">
        <div className="flex flex-wrap items-center justify-end gap-2">
          <span className="flex min-w-24 flex-1 flex-wrap items-center gap-x-2 text-foreground-muted">
            {planned || NO_VALUE}
            {isRecord && (
              <Badge variant="success">
                <UIcon name="trophy" size={12} />
                {t('workouts.session.record')}
              </Badge>
            )}
            {set.effectiveLoadKg !== null && set.loadBasis !== 'unknown' && (
              <span className="text-2xs">
                {t('workouts.session.effectiveLoad', {
                  load: `${set.loadBasis === 'lower_bound' ? '≥ ' : ''}${figure(kgToDisplayWeight(set.effectiveLoadKg, units))} ${weightUnitLabel(units)}`,
                })}
              </span>
            )}
          </span>
          {fields.map((field) => (
            <SetFieldInput
              key={field.key}
              field={field}
              typed={draft.typed[field.key]}
              onType={(text) => draft.type(field.key, text)}
              onBlur={() => draft.commit(field.key)}
              onEnter={(input) => void onEnter(field.key, input)}
            />
          ))}
          <div className="flex w-40 items-center justify-end gap-1">
            {isOpen && !isFinished ? (
              <>
                <Button
                  variant="ghost"
                  size="sm"
                  onClick={() => change(() => ({ status: 'skipped' }))}
                >
                  {t('workouts.session.skip')}
                </Button>
                <Button variant={isNext ? 'primary' : 'secondary'} size="sm" onClick={log}>
                  {t('workouts.session.logSet')}
                </Button>
              </>
            ) : (
              <SessionStatusBadge status={status} />
            )}
          </div>
        </div>
        <div className="-mx-2 flex flex-wrap items-center gap-1">
          {!isActivity &&
            TYPE_CHIPS.map(([each, icon]) => (
              <SetFlagChip
                key={each}
                icon={icon}
                label={enumLabel(t, 'setType', each)}
                selected={type === each}
                tone={SET_TYPE_BADGE_VARIANT[each]}
                onClick={() => change(() => sessionSetTypeUpdate(type === each ? 'normal' : each))}
              />
            ))}
          <span className="flex-1" />
          {!isFinished &&
            (isOpen ? (
              <SetFlagChip
                icon="trash"
                label={t('common.remove')}
                onClick={() => write(() => removeSet(sessionId, row.id))}
              />
            ) : (
              <SetFlagChip
                icon="undo"
                label={t('workouts.session.reopen')}
                onClick={() => change(() => ({ status: 'pending', completed_at: null }))}
              />
            ))}
          <SetFlagChip
            icon="note"
            label={t('workouts.session.note')}
            onClick={() => setOpened('note')}
          />
          {set.videoMediaId ? (
            <SetFlagChip
              icon="play"
              label={t('workouts.session.playVideo')}
              onClick={() => setOpened('player')}
            />
          ) : (
            <SetFlagChip
              icon="video-camera"
              label={t('workouts.session.addVideo')}
              disabled={!onRecord}
              onClick={() => onRecord?.(row)}
            />
          )}
        </div>
        {opened === 'note' ? (
          <Input
            autoFocus
            aria-label={t('workouts.session.note')}
            value={draft.typed[NOTE] ?? set.notes ?? ''}
            onChange={({ target }) => draft.type(NOTE, target.value)}
            onBlur={async () =>
              (await draft.commit(NOTE)) && setOpened((now) => (now === 'note' ? null : now))
            }
            onKeyDown={({ key, currentTarget }) => key === 'Enter' && currentTarget.blur()}
          />
        ) : (
          set.notes && <p className="text-2xs text-foreground-muted italic">{set.notes}</p>
        )}
        {isVideoRequested(planSet, set.videoMediaId) && (
          <p className="flex items-center gap-1 text-2xs text-info-ink">
            <UIcon name="video-camera" size={12} />
            {t('workouts.session.videoRequested')}
          </p>
        )}
        {opened === 'player' && set.videoMediaId && (
          <MediaOverlay mediaId={set.videoMediaId} onClose={() => setOpened(null)} />
        )}
      </div>
    </li>
  );
}
