/*
 * Reads the stored draft of one program instance and then opens the editor on it. The draft holds
 * the source and the reference values; name bar, reference fields and workbench all write to it
 * through `draft.change`, and the preview is worked out from the same two parts. Publishing takes
 * two steps: `askToPublish` leads to a question that lists the changes, and its confirmation calls
 * `publish`.
 */
import { useTranslation } from 'react-i18next';
import { ReadView } from '@/components/read-view';
import { Button, ConfirmDialog } from '@/components/ui';
import { StudioFieldValidity, useFieldValidity } from '../hooks/use-field-validity';
import {
  type OpenInstance,
  type StoredInstanceDraft,
  useInstanceEditor,
} from '../hooks/use-instance-editor';
import { useProgramSchedule } from '../hooks/use-program-schedule';
import { useStudioLocalInstance } from '../hooks/use-studio-reads';
import { studioStatus } from '../lib/studio-shelf';
import { ConflictNotice } from './conflict-notice';
import { EditorBar } from './editor-bar';
import { OpenDecisions } from './open-decisions';
import { ReferenceValues } from './program-reference-input';
import { SourceWorkbench, useStudioPreview } from './source-workbench';

/** Takes no edit before the stored draft was read: the first one would replace it. */
export function ManagedInstanceLoader(open: OpenInstance) {
  const { id, revision } = open.initial;
  const read = useStudioLocalInstance(open.scope, open.contractId, id, revision);
  // The editor is made inside the function, so its hooks first run when `ReadView` calls it. It
  // gets the whole read, not just the data.
  return <ReadView read={read}>{() => <ManagedInstanceEditor {...open} stored={read} />}</ReadView>;
}

function ManagedInstanceEditor({
  stored,
  ...open
}: OpenInstance & { stored: StoredInstanceDraft }) {
  const { t } = useTranslation();
  const { scope, initial } = open;
  // `draft.change` takes the whole value, so each call below passes the source and the reference
  // values together, also when only one of them is new.
  const editor = useInstanceEditor(open, stored);
  // The publish question is open as long as `changes` is defined, so `cancelPublish` has to clear
  // it for the question to close.
  const { draft, isBusy, hasConflict, changes } = editor;
  const { source, reference_values } = draft.value;
  // The values come from the draft, not from `initial`, so the preview follows edits that are not
  // saved yet. The start day is that of the record.
  const options = { start_date: initial.start_date, reference_values };
  const preview = useStudioPreview(source, options);
  // `report` goes down to the fields through the provider below, and `isValid` comes back from the
  // same hook. A field outside that provider could not hold back writing.
  const { isValid, report } = useFieldValidity();
  // A name of blanks alone counts as empty. Issues of the preview are left out here: they hold
  // back only the publish button, so an unfinished program keeps its other actions.
  const canWrite = isValid && !editor.isWaiting && !hasConflict && source.name.trim() !== '';
  const status = studioStatus(editor.record, editor.isSaved);
  // The warnings follow the summary in the publish question, so they are read before anything is
  // confirmed.
  const { schedule, hint, warnings } = useProgramSchedule(open);

  return (
    <StudioFieldValidity value={report}>
      <div
        inert={isBusy}
        aria-busy={isBusy}
        className="flex flex-col gap-4 border-hairline border-t pt-4 aria-busy:opacity-60"
      >
        <EditorBar
          name={source.name}
          onName={(name) => draft.change({ reference_values, source: { ...source, name } })}
          editor={editor}
          canWrite={canWrite}
          status={status}
          hint={hint}
        >
          <Button
            disabled={!canWrite || status === 'published' || preview.issues.length > 0}
            onClick={editor.askToPublish}
          >
            {t('programStudio.publishInstance')}
          </Button>
        </EditorBar>
        {/* Stays: the answer's focus would go on to the next question, and a second Enter answer that. */}
        <div className="empty:hidden">
          {hasConflict && (
            <ConflictNotice
              text={t('programStudio.sameChanged', { things: editor.clashes.join(', ') })}
              onResolve={editor.resolve}
            />
          )}
        </div>
        <OpenDecisions
          open={open}
          references={source.references}
          disabled={!canWrite}
          onReview={editor.review}
        />
        <div className="grid grid-cols-[repeat(auto-fill,220px)] items-start gap-4 empty:hidden">
          <ReferenceValues
            references={source.references}
            values={reference_values}
            onChange={(values) => draft.change({ source, reference_values: values })}
          />
        </div>
        <SourceWorkbench
          schedule={schedule}
          scope={scope}
          source={source}
          preview={preview}
          options={options}
          onChange={(next) => draft.change({ reference_values, source: next })}
        />
      </div>
      <ConfirmDialog
        open={changes !== undefined}
        variant="primary"
        title={t('programStudio.publishInstance')}
        message={
          changes &&
          [
            t('programStudio.changeSummary', changes),
            changes.changed > 0 && t('programStudio.changesReplace'),
            ...warnings,
          ]
            .filter(Boolean)
            .join(' ')
        }
        confirmLabel={t('programStudio.publish')}
        onCancel={editor.cancelPublish}
        onConfirm={editor.publish}
      />
    </StudioFieldValidity>
  );
}
