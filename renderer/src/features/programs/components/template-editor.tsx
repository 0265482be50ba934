/*
 * Edits one programme template, from its draft through publishing to assigning or archiving it.
 * The draft's value is the single source that the bar, the workbench and the assign dialog read,
 * and their edits go back through draft.change. The preview compiled from it decides together with
 * the validity of the fields what may be written or published. Saving, conflicts and the server's
 * record are handled by the editor hook, whose flags lock or unlock the actions here.
 */
import type { StudioInstanceRecord, StudioScope } from '@shared/programs/studio-protocol';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, ConfirmDialog } from '@/components/ui';
import { GlyphButton } from '@/components/ui/glyph-button';
import { useLocalToday } from '@/hooks/use-client-day';
import { StudioFieldValidity, useFieldValidity } from '../hooks/use-field-validity';
import type { StudioRecipient } from '../hooks/use-studio-reads';
import { useTemplateEditor } from '../hooks/use-template-editor';
import { type ShelfItem, studioStatus } from '../lib/studio-shelf';
import { AssignDialog } from './assign-dialog';
import { ConflictNotice } from './conflict-notice';
import { EditorBar } from './editor-bar';
import { SourceWorkbench, useStudioPreview } from './source-workbench';

export interface TemplateEditorProps {
  scope: StudioScope;
  opened: ShelfItem;
  /**
   * Handed to the assign dialog as its first choice; undefined leaves it without one.
   */
  recipient: StudioRecipient | undefined;
  /**
   * Given to the editor hook, which can thereby put another item in the place of the opened one.
   */
  onOpen: (item: ShelfItem) => void;
  onAssigned: (clientId: string, instance: StudioInstanceRecord) => void;
}

export function TemplateEditor({
  scope,
  opened,
  recipient,
  onOpen,
  onAssigned,
}: TemplateEditorProps) {
  const { t } = useTranslation();
  const editor = useTemplateEditor(scope, opened, onOpen);
  const { draft, record, isBusy, hasConflict } = editor;
  const source = draft.value;
  // A template has no dates of its own, but compiling needs a first day, so today is used. No
  // schedule is passed to the workbench.
  const options = { start_date: useLocalToday() };
  const preview = useStudioPreview(source, options);
  // Fields below report through the context whether their text can be read. An unreadable text is
  // not in the draft, so without this a save would silently keep the older value.
  const { isValid, report } = useFieldValidity();
  const [dialog, setDialog] = useState<'assign' | 'archive'>();
  // Without a record there is nothing on the server yet and the template is a draft. Otherwise it
  // also matters whether the current edits are saved.
  const status = record ? studioStatus(record, editor.isSaved) : 'draft';
  // Tests for a number instead of truthiness, so null and undefined mean unpublished but a
  // revision 0 would count.
  const hasClients = scope === 'company' && typeof record?.published_revision === 'number';
  // Needed for saving, publishing and archiving alike. A name of blanks counts as empty. Issues in
  // the preview are not part of it: they block publishing alone, so an unfinished draft can still
  // be saved.
  const canWrite = isValid && !editor.isWaiting && !hasConflict && source.name.trim() !== '';

  // While an action runs, the form is inert and can't change the draft under it. The dialogs stand
  // outside that element and are not made inert with it. Assigning is offered just in the
  // published status; in any other one the publish button takes its place.
  return (
    <StudioFieldValidity value={report}>
      <div inert={isBusy} aria-busy={isBusy} className="flex flex-col gap-4 aria-busy:opacity-60">
        <EditorBar
          name={source.name}
          onName={(name) => draft.change({ ...source, name })}
          editor={editor}
          canWrite={canWrite}
          status={status}
          hint={hasClients && t('editorContext.templateHint')}
        >
          {status === 'published' ? (
            <Button onClick={() => setDialog('assign')}>{t('programStudio.assign')}</Button>
          ) : (
            <Button disabled={!canWrite || preview.issues.length > 0} onClick={editor.publish}>
              {t('programStudio.publish')}
            </Button>
          )}
          <GlyphButton
            icon="archivebox"
            label={t('programStudio.archive')}
            disabled={!canWrite || status === 'archived'}
            onClick={() => setDialog('archive')}
          />
        </EditorBar>
        {hasConflict && (
          <ConflictNotice text={t('programStudio.conflict')} onResolve={editor.resolve} />
        )}
        <SourceWorkbench
          scope={scope}
          source={source}
          preview={preview}
          options={options}
          onChange={draft.change}
        />
      </div>
      {dialog === 'assign' && (
        <AssignDialog
          scope={scope}
          source={source}
          initial={recipient}
          onAssigned={onAssigned}
          onClose={() => setDialog(undefined)}
        />
      )}
      <ConfirmDialog
        open={dialog === 'archive'}
        title={t('programStudio.archive')}
        message={t('programStudio.archiveMessage', { name: source.name })}
        confirmLabel={t('programStudio.archive')}
        onCancel={() => setDialog(undefined)}
        onConfirm={() => {
          // The dialog closes at once, without waiting for the archiving to finish.
          setDialog(undefined);
          void editor.archive();
        }}
      />
    </StudioFieldValidity>
  );
}
