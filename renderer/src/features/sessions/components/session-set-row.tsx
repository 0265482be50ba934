import { isLiveSetNewPr } from '@shared/training/personal-records';
import { describePlannedMetrics } from '@shared/training/planned-metrics';
import {
  isVideoRequested,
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
import { formatUpTo, NO_VALUE } from '@/lib/format';
import type { SessionWriter } from '../hooks/use-session-tracker';
import { useSetDraft } from '../hooks/use-set-draft';
import { joinFacts } from '../lib/session-format';
import { changeSet, removeSet, type SetChange, type SetRow } from '../lib/session-writes';
import { completionUpdate, fieldUpdate, readField, setFields } from '../lib/set-fields';
import { MediaOverlay } from './media-overlay';
import { SessionStatusBadge } from './session-status-badge';
import { SetFlagChip } from './set-flag-chip';
import { SetVideoRecorder } from './set-video-recorder';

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
/** Without digit grouping, which would be read back as a decimal point. */
const editable = (value: number | null) =>
  value === null ? '' : String(Number(value.toFixed(2))).replace('.', ',');

interface SessionSetRowProps {
  sessionId: string;
  row: SetRow;
  planSet: SetPrescription | null;
  baseline: number | undefined;
  isActivity: boolean;
  isFinished: boolean;
  isNext: boolean;
  write: SessionWriter;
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
}: SessionSetRowProps) {
  const { t } = useTranslation();
  const [opened, setOpened] = useState<'note' | 'recorder' | 'player' | null>(null);
  const set = toSessionSetView({
    ...row,
    is_amrap: row.is_amrap ?? planSet?.isAmrap ?? false,
    is_rest_pause: row.is_rest_pause ?? planSet?.isRestPause ?? false,
  });
  const fields = setFields(row, isActivity, useUnitSystem());
  const fieldOf = (key: string) => fields.find((field) => field.key === key);
  const change = (how: SetChange) => write(() => changeSet(sessionId, row.id, how));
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
  const close = () => setOpened(null);
  const log = async () => (await draft.commitAll()) && change(completionUpdate);

  return (
    <li aria-label={name} className="grid grid-cols-[2rem_1fr] border-hairline border-t py-2">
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
                  load: `${set.loadBasis === 'lower_bound' ? '≥ ' : ''}${figure(set.effectiveLoadKg)}`,
                })}
              </span>
            )}
          </span>
          {fields.map(({ key, label, unit, actual, planned: target }) => (
            <div key={key} className="w-22">
              <Input
                inputMode="decimal"
                className="figures text-right"
                aria-label={labelOf(key, label)}
                title={labelOf(key, label)}
                unit={unit}
                placeholder={editable(target) || NO_VALUE}
                value={draft.typed[key] ?? editable(actual)}
                error={
                  key in draft.typed && parse(key, draft.typed[key]) === undefined
                    ? t('workouts.session.invalid')
                    : undefined
                }
                onChange={(event) => draft.type(key, event.target.value)}
                onBlur={() => draft.commit(key)}
                onKeyDown={(event) =>
                  event.key === 'Enter' && (isOpen && !isFinished ? log() : draft.commit(key))
                }
              />
            </div>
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
              onClick={() => setOpened('recorder')}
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
        {opened === 'recorder' && (
          <SetVideoRecorder sessionId={sessionId} setId={row.id} write={write} onClose={close} />
        )}
        {opened === 'player' && set.videoMediaId && (
          <MediaOverlay mediaId={set.videoMediaId} onClose={close} />
        )}
      </div>
    </li>
  );
}
