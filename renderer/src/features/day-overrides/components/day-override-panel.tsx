/*
 * Lets a user set or remove an override for one feature on one day. The editor hook owns the
 * draft, the saving and the errors, while the form sends it partial changes and draws what it
 * returns. In replace mode the feature decides which picker edits the payload, with a raw JSON
 * field as the last resort. Saving goes through the form's submit, and removal first passes a
 * confirmation. With the UI switch off nothing is mounted, so the hook doesn't run either.
 */
import { DAY_OVERRIDE_MODES } from '@shared/contracts/day-overrides';
import type { UnknownRecord } from '@shared/core/guards';
import { type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { FormButtons } from '@/components/form-buttons';
import { Button, ConfirmDialog, Input } from '@/components/ui';
import { Segments } from '@/components/ui/segments';
import { focusForm } from '@/hooks/use-editor-focus';
import { formatWeekdayDate } from '@/lib/format';
import { type OverrideEditorOptions, useOverrideEditor } from '../hooks/use-override-editor';
import { DAY_OVERRIDES_UI_ENABLED } from '../lib/ui-switch';
import { RawPayloadField } from './raw-payload-field';
import { SupplementReplacePicker } from './supplement-replace-picker';
import { WorkoutReplacePicker } from './workout-replace-picker';

/**
 * Null stands for a draft without a replacement payload.
 */
type Payload = UnknownRecord | null;

export interface DayOverridePanelProps extends OverrideEditorOptions {
  /**
   * For the features that have no picker of their own. Null for a payload that it can't show, which
   * is then edited as JSON.
   */
  replacePicker?:
    | ((payload: Payload, onChange: (next: Payload) => void, date: string) => ReactNode)
    | undefined;
}

/** Skips, replaces or annotates one feature on one day. Closes itself after a write. */
export const DayOverridePanel = (props: DayOverridePanelProps) =>
  DAY_OVERRIDES_UI_ENABLED && (
    <OverrideForm key={`${props.clientContractId}:${props.feature}:${props.date}`} {...props} />
  );

/**
 * Its key joins contract, feature and date, so a change to any of them mounts a new form with a
 * fresh draft. Without the key, text typed for one day would still be there after moving to
 * another. The id of an existing override isn't part of the key, so a change to that alone keeps
 * the form mounted.
 */
function OverrideForm({ replacePicker, ...options }: DayOverridePanelProps) {
  const { date, feature, clientContractId, existingOverrideId } = options;
  const { t } = useTranslation();
  const editor = useOverrideEditor(options);
  const { draft, isBusy } = editor;
  const [isRemoving, setRemoving] = useState(false);
  const title = `${t(`workouts.overrides.feature.${feature}`)} · ${formatWeekdayDate(date)}`;

  // Called as a function and not used as a component: a component defined here would be a new type
  // on each render, and the picker would remount and lose its focus and state.
  function replacement() {
    // Sends mode and payload in one change, so a picked payload can't end up in a draft of another
    // mode.
    const onChange = (payload: Payload) => editor.change({ mode: 'replace', payload });
    const picker = { clientContractId, value: draft.payload, onChange, disabled: isBusy };
    if (feature === 'workout') return <WorkoutReplacePicker {...picker} />;
    // Besides the shared props, this picker needs the date and reports the key of a selection it
    // has validated back to the editor. Workout and supplement are matched first, so a
    // replacePicker passed for either of them isn't used.
    if (feature === 'supplement')
      return (
        <SupplementReplacePicker
          {...picker}
          date={date}
          onValidatedSelection={editor.setValidatedKey}
        />
      );
    // The JSON field appears in two cases: the feature has no picker, or its picker returned null
    // for this payload. Only null and undefined lead there, so a picker that returns false would
    // leave the space empty.
    return (
      replacePicker?.(draft.payload, onChange, date) ?? (
        <RawPayloadField {...picker} feature={feature} />
      )
    );
  }

  // The confirmation stands beside the form and not in it, so its buttons can't submit the form.
  // An emptied note is stored as null: typing "Rest" and deleting it again gives null, not an
  // empty string.
  return (
    <>
      <form
        ref={focusForm}
        aria-label={title}
        className="max-w-160 space-y-4 py-3"
        onSubmit={(event) => {
          // Without this the browser would submit the form itself and reload the page.
          event.preventDefault();
          // The promise isn't awaited; the form learns about progress and failure through the
          // editor's isBusy and error.
          void editor.save();
        }}
      >
        <div className="flex flex-wrap items-center justify-between gap-2">
          <h4 className="font-semibold">{title}</h4>
          <Segments
            aria-label={t('workouts.overrides.modeLabel')}
            options={DAY_OVERRIDE_MODES.map((value) => ({
              value,
              label: t(`workouts.overrides.mode.${value}`),
            }))}
            value={draft.mode}
            disabled={isBusy}
            onChange={(mode) => editor.change({ mode })}
          />
        </div>
        {draft.mode === 'replace' && replacement()}
        <Input
          label={t('common.note')}
          value={draft.note ?? ''}
          readOnly={isBusy}
          onChange={({ target }) => editor.change({ note: target.value || null })}
        />
        {editor.error && (
          <p role="alert" className="text-danger-ink">
            {editor.error}
          </p>
        )}
        <div className="flex justify-end">
          {existingOverrideId && (
            <Button
              type="button"
              variant="ghost"
              className="mr-auto"
              disabled={isBusy}
              onClick={() => setRemoving(true)}
            >
              {t('workouts.overrides.remove')}
            </Button>
          )}
          <FormButtons isSaving={isBusy} disabled={!editor.canSave} onCancel={options.onClose} />
        </div>
      </form>
      <ConfirmDialog
        open={isRemoving}
        variant="danger"
        title={t('workouts.overrides.remove')}
        message={t('workouts.overrides.removeMessage')}
        confirmLabel={t('common.remove')}
        onCancel={() => setRemoving(false)}
        onConfirm={() => {
          setRemoving(false);
          // The remove button is there only with an existing id, but the id is a prop that may
          // change while the dialog is open. The check covers that and narrows the type for the
          // call.
          if (existingOverrideId) editor.remove(existingOverrideId);
        }}
      />
    </>
  );
}
