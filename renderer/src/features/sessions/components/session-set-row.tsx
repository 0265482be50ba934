/*
 * Renders one set of a session as a list item with its figures, its log and skip buttons, its
 * chips, its note and its video. useSessionSet supplies the draft and the functions that write,
 * while the row keeps just the opened detail and whether a done set is meant to be edited. Enter
 * in an open set and the two buttons run through settle, which moves the focus on before the write
 * has ended and brings it back if that fails. The next set is found in the DOM by data-open, so
 * the rows have to be siblings within one ul.
 */
import { isVideoRequested } from '@shared/training/session-sets';
import type { SetPrescription } from '@shared/training/set-prescription';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, Input, type InputProps } from '@/components/ui';
import { VideoRequest } from '@/features/workouts/components/sets/video-request';
import { useOpenerFocus } from '@/hooks/use-editor-focus';
import { cn } from '@/lib/cn';
import { ignoreQuickPress } from '@/lib/input/double-click';
import { placeOf, returnFocus } from '@/lib/input/focus-place';
import { hasLeft } from '@/lib/input/has-left';
import { NOTE, type SetRowContext, useSessionSet } from '../hooks/use-session-set';
import { removeSet, type SetRow, type SetUpdates } from '../lib/session-writes';
import { setRowRoom } from '../lib/set-row-room';
import { MediaOverlay } from './media-overlay';
import { PlannedSet } from './planned-set';
import { SessionStatusBadge } from './session-status-badge';
import { SetActions, type SetDetail } from './set-actions';
import { SetFieldInput } from './set-field-input';

interface SessionSetRowProps extends SetRowContext {
  row: SetRow;
  planSet: SetPrescription | null;
  outdated: SetUpdates;
  /**
   * Makes the log button the primary one; the focus doesn't depend on it.
   */
  isNext: boolean;
}

export function SessionSetRow({ isNext, goOn, onRecord, ...options }: SessionSetRowProps) {
  const { t } = useTranslation();
  // One value serves both details, so opening the player closes the note field and the other way
  // round.
  const [opened, setOpened] = useState<SetDetail | null>(null);
  /** Until the session is over, a done set takes figures only after a click: the next may be meant. */
  const [isMeant, setMeant] = useState(false);
  const { sessionId, row, planSet, isActivity, isFinished, write } = options;
  const sessionSet = useSessionSet(options);
  const { set, fields, draft, status, isOpen, isRecord, change, log } = sessionSet;
  const room = setRowRoom(fields);
  const skip = () => change(() => ({ status: 'skipped' }));

  /** Goes on with the next open set at once, as typing goes on too, and back if this one wasn't stored. */
  async function settle(
    from: HTMLElement,
    settling: Promise<boolean>,
    leave: () => (() => void) | null = () => null,
  ): Promise<void> {
    // Both are read before the focus moves, since the pressed button may be gone from the document
    // later. The write has already begun here, because the caller starts it to get the promise.
    const [list, place] = [from.closest('ul'), placeOf(from)];
    // React leaves out an attribute that is undefined, so data-open marks open rows only. The
    // first match in document order is the first input of the first such row.
    const openInput = (rows = '') => list?.querySelector<HTMLElement>(`${rows}[data-open] input`);
    // Looks only at rows after the one that has the focus: from set 2, with set 3 done and set 4
    // open, it finds set 4. It must run before the focus moves.
    const following = openInput('li:focus-within ~ ');
    // The list is left only when no open set follows. The buttons pass no leave, so after the last
    // open set they keep the focus where it is.
    const goBack = following ? null : leave();
    // After leaving, the search starts at the top of the list, but only if leave returned a way
    // back.
    const next = following ?? (goBack && openInput());
    next?.focus();
    // A second Enter would log the next set as planned.
    ignoreQuickPress();
    if (await settling) return;
    const { activeElement, body } = document;
    // The trainer may have gone elsewhere meanwhile. A button that was pressed is gone by then.
    if (![from, next, body].some((each) => each === activeElement)) return;
    // Stores what was typed there, before its row goes.
    if (goBack) next?.blur();
    // Goes back before the focus is restored, so that the place it was taken from can be shown
    // again.
    goBack?.();
    returnFocus(place);
  }

  function onEnter(input: HTMLInputElement): void {
    const invalid = input
      .closest('li')
      ?.querySelector<HTMLInputElement>('input[aria-invalid="true"]');
    // One unreadable figure holds back the whole row: with a typo in the weight, Enter in the reps
    // leads to the weight and logs nothing.
    if (invalid) {
      // What is typed next replaces it.
      invalid.focus();
      invalid.select();
    } else {
      // In a done set Enter just leaves the field, and the blur handler commits what was typed.
      if (isOpen) void settle(input, log(), goOn);
      else input.blur();
      // Has to come last: moving the focus above runs the blur handler at once, which sets this to
      // true for a typed field. In the other order the done set would stay editable.
      setMeant(false);
    }
  }

  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents: "Reopen", after which typing goes on at once, clicks by key too
    <li
      aria-label={t(`workouts.setEditor.${isActivity ? 'interval' : 'set'}.numbered`, {
        number: set.setNumber,
      })}
      data-open={isOpen || undefined}
      onClick={() => setMeant(!isOpen)}
      className="grid grid-cols-[32px_1fr] border-hairline border-t py-2"
    >
      <span className="figures leading-8 text-foreground-muted">{set.setNumber}</span>
      <div className="min-w-0 space-y-1">
        <div className="flex flex-wrap items-center justify-end gap-2">
          <PlannedSet set={set} planSet={planSet} fields={fields} isRecord={isRecord} />
          <div className={cn('flex flex-wrap gap-2', room.fields)}>
            {fields.map((field) => (
              <SetFieldInput
                key={field.key}
                field={field}
                typed={draft.typed[field.key]}
                labelClassName={room.label}
                readOnly={!isOpen && !isFinished && !isMeant && !(field.key in draft.typed)}
                onType={(text) => draft.type(field.key, text)}
                onBlur={() => {
                  // Who began with its weight types its reps, too, even if it is logged or skipped meanwhile.
                  if (field.key in draft.typed) setMeant(true);
                  void draft.commit(field.key);
                }}
                onEnter={onEnter}
              />
            ))}
          </div>
          <div className="flex w-40 items-center justify-end gap-1">
            {isOpen && !isFinished ? (
              <>
                <Button
                  variant="ghost"
                  size="sm"
                  onClick={({ currentTarget }) => settle(currentTarget, skip())}
                >
                  {t('workouts.session.skip')}
                </Button>
                <Button
                  variant={isNext ? 'primary' : 'secondary'}
                  size="sm"
                  onClick={({ currentTarget }) => settle(currentTarget, log())}
                >
                  {t('workouts.session.logSet')}
                </Button>
              </>
            ) : (
              <SessionStatusBadge status={status} />
            )}
          </div>
        </div>
        {planSet?.notes && <p className="text-2xs text-foreground-muted">{planSet.notes}</p>}
        <SetActions
          sessionSet={sessionSet}
          isActivity={isActivity}
          isFinished={isFinished}
          onRemove={() => write(() => removeSet(sessionId, row.id))}
          onOpen={setOpened}
          onRecord={onRecord && (() => onRecord(row))}
        />
        {opened === 'note' ? (
          <NoteField
            value={draft.typed[NOTE] ?? set.notes ?? ''}
            onChange={({ target }) => draft.type(NOTE, target.value)}
            onBlur={async ({ currentTarget: field }) =>
              (await draft.commit(NOTE)) &&
              hasLeft(field) &&
              setOpened((now) => (now === 'note' ? null : now))
            }
          />
        ) : (
          set.notes && <p className="text-2xs text-foreground-muted italic">{set.notes}</p>
        )}
        {isVideoRequested(planSet, set.videoMediaId) && <VideoRequest />}
        {opened === 'player' && set.videoMediaId && (
          <MediaOverlay mediaId={set.videoMediaId} onClose={() => setOpened(null)} />
        )}
      </div>
    </li>
  );
}

/**
 * Enter only blurs the field, so it ends the same way as a click elsewhere: the row commits the
 * note and closes the field if that succeeded and the focus has really left. A note that wasn't
 * stored stays open with its text.
 */
function NoteField(props: Pick<InputProps, 'value' | 'onChange' | 'onBlur'>) {
  const { t } = useTranslation();
  useOpenerFocus();
  return (
    <Input
      {...props}
      autoFocus
      aria-label={t('common.note')}
      onKeyDown={({ key, currentTarget }) => key === 'Enter' && currentTarget.blur()}
    />
  );
}
