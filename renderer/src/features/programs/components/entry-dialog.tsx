/*
 * Edits one entry of a program in a dialog, with the scope of the edit, the entry's fields, and a
 * picker to exchange the exercise. Changes gather in the entry edit hook while the source stays
 * untouched. Applying, by button, by Enter or when the window closes, checks the fields, builds
 * the new source from the edit, hands it to `onChange` and closes. Resetting an exception takes a
 * shortcut and works on the source directly.
 */
import type { StudioEntry, StudioReference, StudioSource } from '@shared/programs/studio-source';
import { joinFacts } from '@shared/text/join-facts';
import { type KeyboardEvent, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { DialogButtons } from '@/components/dialog-buttons';
import { Button, Dialog } from '@/components/ui';
import { Checkbox } from '@/components/ui/checkbox';
import { refuseToClose } from '@/hooks/use-unsent-guard';
import { useWindowCloseSave } from '@/hooks/use-window-close-save';
import { hasUnreadableEntry } from '@/lib/editors/unreadable-entry';
import { useEntryEdit } from '../hooks/use-entry-edit';
import { StudioFieldValidity, useFieldValidity } from '../hooks/use-field-validity';
import { resetStudioManualException, type StudioPlace } from '../lib/studio-entry-edit';
import { EditScopeFields } from './edit-scope-fields';
import { EntryFields } from './entry-fields';
import { EntryPicker } from './entry-picker';
import { StudioNotice } from './studio-notice';

interface EntryDialogProps {
  source: StudioSource;
  /** As the client has them. */
  references: StudioReference[];
  /**
   * Where the entry was opened; its week appears in the title when the edit is of an exception.
   */
  place: StudioPlace;
  entry: StudioEntry;
  /** By a colleague or in another tab: what was typed can still be read. */
  isRemoved: boolean;
  /**
   * Passed on to the exercise picker, which then asks about the trainer's own exercises before
   * taking one.
   */
  companyContext: boolean;
  onChange: (source: StudioSource) => void;
  onClose: () => void;
}

/** Holds the edit of one entry until it is applied to the chosen weeks as one step. */
export function EntryDialog({
  source,
  references,
  place,
  entry,
  isRemoved,
  companyContext,
  onChange,
  onClose,
}: EntryDialogProps) {
  const { t } = useTranslation();
  // Holds everything typed so far. The dialog can't be dismissed casually once this has changed,
  // and its close button then turns into cancel.
  const edit = useEntryEdit(source, references, place, entry);
  const { edited, isException, isExchanged } = edit;
  // Whether the exercise picker is open. It is never shown for an exception, which has no exercise
  // of its own.
  const [isExchanging, setExchanging] = useState(false);
  const { isValid, report } = useFieldValidity();
  // Wraps all the fields, so that `apply` can search the real inputs for text and ranges that the
  // state doesn't show.
  const fields = useRef<HTMLDivElement>(null);
  // Needs valid fields, an edit that changes something, and an entry that still exists. A removed
  // entry can be read but not applied.
  const canApply = isValid && edit.hasEffect && !isRemoved;

  // Closes right after handing over the new source. Resetting an exception also ends here, with a
  // source made without the edit, so anything typed in the dialog is dropped.
  function finish(next: StudioSource): void {
    onChange(next);
    onClose();
  }
  /** False if a number can't be read, or no set of a plan takes it. */
  function apply(): boolean {
    // Looks for the first input whose number lies outside its min and max. Without one, `refused`
    // is undefined, the comparison with false fails and the edit goes through. `checkValidity`
    // also fires the field's invalid event.
    const refused = fields.current?.querySelector<HTMLInputElement>('input:out-of-range');
    if (hasUnreadableEntry(fields.current) || refused?.checkValidity() === false) return false;
    finish(edit.result());
    return true;
  }
  // Enter in a field applies the edit, as the confirm button does.
  function onKeyDown(event: KeyboardEvent): void {
    // Enter on a button keeps its usual effect, and Enter that confirms a composed character, as
    // in Japanese input, doesn't apply the edit.
    const isInField = event.target instanceof HTMLInputElement && !event.nativeEvent.isComposing;
    // The exercise picker inside this dialog prevents the default on its own Enter.
    // `defaultPrevented` therefore keeps picking an exercise from also applying the edit.
    if (event.key !== 'Enter' || event.defaultPrevented || !isInField || !canApply) return;
    // The entry's button is about to have the focus, and would open the dialog again.
    event.preventDefault();
    apply();
  }
  // There is something to save only while the edit can be applied. If a field is then refused,
  // `apply` returns false and the closing is refused too, so the typed values aren't lost.
  useWindowCloseSave(
    () => canApply,
    async () => apply() || refuseToClose(),
  );

  return (
    <Dialog
      open
      size="wide"
      dismissable={!edit.isChanged}
      title={joinFacts(entry.label, isException && t('programStudio.week', { number: place.week }))}
      onClose={onClose}
      footer={
        <DialogButtons
          label={t('common.apply')}
          closeLabel={edit.isChanged ? undefined : t('common.close')}
          disabled={!canApply}
          onCancel={onClose}
          onConfirm={apply}
        />
      }
    >
      {/* biome-ignore lint/a11y/noStaticElementInteractions: Enter in one of its fields applies the edit */}
      <div ref={fields} className="flex flex-col gap-3" onKeyDown={onKeyDown}>
        {isRemoved && <StudioNotice text={t('editorNotice.deleted')} />}
        <EditScopeFields edit={edit} />
        {edit.hasException && !isExchanged && (
          <p className="flex items-center justify-between gap-3 rounded-control bg-info-surface py-1 pr-1 pl-3">
            {t(isException ? 'programStudio.isException' : 'programStudio.hasException')}
            <Button
              variant="ghost"
              size="sm"
              onClick={() => finish(resetStudioManualException(source, place, entry.id))}
            >
              {t('programStudio.resetException')}
            </Button>
          </p>
        )}
        <StudioFieldValidity value={report}>
          <EntryFields
            source={source}
            references={references}
            entry={edited}
            isException={isException}
            onChange={edit.change}
          />
        </StudioFieldValidity>
        <div className="flex min-h-7 items-center justify-between">
          {!isException && (
            <>
              <Checkbox
                label={t('programStudio.resetExceptions')}
                disabled={isExchanged}
                checked={edit.resets || isExchanged}
                onChange={({ target }) => edit.setResets(target.checked)}
              />
              <Button
                variant="ghost"
                size="sm"
                aria-expanded={isExchanging}
                onClick={() => setExchanging(!isExchanging)}
              >
                {t('programStudio.changeExercise')}
              </Button>
            </>
          )}
        </div>
        {!isException && isExchanging && (
          <>
            <p className="text-2xs text-foreground-muted">{t('programStudio.exchangeHelp')}</p>
            <EntryPicker
              addLabel={t('programs.choose')}
              companyContext={companyContext}
              onAdd={(picked) => {
                // Goes into the edit, not to `onChange`, so the program changes only when the edit
                // is applied.
                edit.exchange(picked);
                setExchanging(false);
              }}
            />
          </>
        )}
      </div>
    </Dialog>
  );
}
