/*
 * Arranges the survey builder in two columns. The main one shows the page's elements, a JSON
 * editor or a preview, depending on the mode; the side one shows properties above the caller's
 * children. The schema comes in from the parent and changes go back through editForm, so no second
 * copy is kept here. The selection hook supplies the current page and element, and these decide
 * which properties appear.
 */
import type { FormSchema } from '@shared/surveys/form-schema';
import { type ReactNode, useEffect, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, UIcon } from '@/components/ui';
import { TabStrip } from '@/components/ui/tabs';
import { useBlockUploads } from '../../hooks/use-block-uploads';
import { useFormSelection } from '../../hooks/use-form-selection';
import { editQuestion, type FormEdit } from '../../lib/form-edits';
import { BrokenConditions } from './broken-conditions';
import { ElementList } from './element-list';
import { FormPreview } from './form-preview';
import { JsonEditor } from './json-editor';
import { PageProperties } from './page-properties';
import { QuestionProperties } from './question-properties';
import { SideSection } from './side-section';
import { Toolbox } from './toolbox';

export type BuilderMode = 'visual' | 'json' | 'preview';

interface BuilderWorkspaceProps {
  surveyId: string;
  schema: FormSchema;
  mode: BuilderMode;
  /**
   * The one way for changes to leave this component: the selection and upload hooks, the element
   * list, the JSON editor and the property forms all get it or a wrapper around it.
   */
  editForm: (edit: FormEdit) => void;
  /**
   * Handed to the JSON editor alone, so no other mode reports through it.
   */
  onBadJson: (isBad: boolean) => void;
  /** Rendered in the right column, below the properties. */
  children: ReactNode;
}

export function BuilderWorkspace({
  surveyId,
  schema,
  mode,
  editForm,
  onBadJson,
  children,
}: BuilderWorkspaceProps) {
  const { t } = useTranslation();
  // Called in each mode, so a switch to JSON or preview doesn't unmount the hook that holds the
  // selection.
  const { page, selected, selectedId, addedId, select, ...selection } = useFormSelection(
    schema,
    editForm,
  );
  const uploads = useBlockUploads(surveyId, schema, editForm);

  // The column may be scrolled down to the links, or be below the cards in a narrow window.
  const propertiesRef = useRef<HTMLDivElement>(null);
  // Depends on the id alone, so typing in the properties doesn't scroll. With 'nearest' nothing
  // moves if the box is already in view. Outside visual mode the ref is null and the call is
  // skipped.
  useEffect(() => {
    if (selectedId) propertiesRef.current?.scrollIntoView({ block: 'nearest' });
  }, [selectedId]);

  // Goes from the general to the particular: no page, no selected element, a panel, and at last a
  // question. The order matters, since each later step relies on the earlier ones having returned.
  function properties(): ReactNode {
    // Null leaves the wrapper below without content, so its empty:hidden rule takes the border
    // away too.
    if (!page) return null;
    // Without a selection the page itself is edited. The key gives each page a fresh form, so
    // local state can't carry over to another page. After a move the selection follows the page by
    // id, which stays the same while its position changes.
    if (!selected)
      return (
        <PageProperties
          key={page.id}
          schema={schema}
          page={page}
          editForm={editForm}
          onMove={() => selection.followPage(page.id)}
        />
      );
    // A panel gets its name and a note only, with no fields to edit.
    if (selected.type === 'panel') {
      return (
        <SideSection title={selected.title || selected.name}>
          <p className="text-foreground-muted">{t('surveys.builder.panelNote')}</p>
        </SideSection>
      );
    }
    // The key starts a fresh form for each question. The question's id is bound into onEdit here,
    // so the form only has to say what changes. Closing clears the selection, which brings the
    // page's properties back.
    return (
      <QuestionProperties
        key={selected.id}
        schema={schema}
        question={selected}
        isNew={selected.id === addedId}
        uploads={uploads}
        onEdit={(edit) => editForm(editQuestion(selected.id, edit))}
        onClose={() => select(undefined)}
      />
    );
  }

  // In a narrow container the columns stack and scroll as one; from the 3xl width on they stand
  // side by side and each scrolls by itself.
  return (
    <div className="flex min-h-0 flex-1 @max-3xl:flex-col @max-3xl:overflow-y-auto">
      <div className="flex min-w-0 flex-1 flex-col">
        {mode === 'visual' && (
          <div className="flex shrink-0 items-start gap-3 border-hairline border-b px-6 pt-2">
            <TabStrip
              aria-label={t('surveys.list.pages')}
              className="min-w-0 flex-wrap gap-x-5 gap-y-1 border-0"
              tabs={schema.pages.map(({ id = '', title }, index) => ({
                id,
                label: title || t('surveys.form.pageN', { number: index + 1 }),
              }))}
              value={page?.id ?? ''}
              onChange={selection.choosePage}
            />
            <Button variant="ghost" size="sm" className="-mt-1" onClick={selection.addPage}>
              <UIcon name="plus" size={14} />
              {t('surveys.builder.addPage')}
            </Button>
          </div>
        )}
        <div className="flex flex-1 flex-col gap-6 px-6 py-4 @3xl:overflow-y-auto">
          {mode === 'visual' && page && (
            <>
              <BrokenConditions schema={schema} />
              <ElementList
                elements={page.elements}
                selectedId={selectedId}
                onSelect={select}
                editForm={editForm}
              />
              <Toolbox onAdd={selection.addElement} />
            </>
          )}
          {mode === 'json' && (
            <JsonEditor schema={schema} editForm={editForm} onProblem={onBadJson} />
          )}
          {mode === 'preview' && <FormPreview schema={schema} />}
        </div>
      </div>
      <aside className="shrink-0 border-hairline px-6 @3xl:w-85 @3xl:overflow-y-auto @3xl:border-l @max-3xl:border-t">
        {mode === 'visual' && (
          <div ref={propertiesRef} className="border-hairline border-b empty:hidden">
            {properties()}
          </div>
        )}
        {children}
      </aside>
    </div>
  );
}
