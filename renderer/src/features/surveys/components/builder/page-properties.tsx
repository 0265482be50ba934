/*
 * Edits the properties of one page: title, description, visibility, its place among the pages and
 * its removal. The first page also carries the title and intro of the whole form, since those have
 * no panel of their own here. Nothing is kept locally; each field sends an edit to editForm and
 * shows what the next schema brings. Removal is offered only while there is more than one page, so
 * a form keeps its last one.
 */
import type { FormSchema, Page } from '@shared/surveys/form-schema';
import { useTranslation } from 'react-i18next';
import { DeleteButton } from '@/components/delete-button';
import { Input, Textarea } from '@/components/ui';
import { GlyphButton } from '@/components/ui/glyph-button';
import { editPage, editPages, type FormEdit, movePage } from '../../lib/form-edits';
import { VisibilityField } from './condition-field';
import { SideSection } from './side-section';

interface PagePropertiesProps {
  schema: FormSchema;
  /**
   * Has to be the object from schema.pages itself, because its position is looked up by identity.
   */
  page: Page;
  editForm: (edit: FormEdit) => void;
  onMove: () => void;
}

export function PageProperties({ schema, page, editForm, onMove }: PagePropertiesProps) {
  const { t } = useTranslation();
  // Drives the move buttons, the numbered placeholder and the form fields of the first page. It
  // counts from 0, so the placeholder for index 2 says 3.
  const index = schema.pages.indexOf(page);
  // Counts only what lies directly on the page: a panel with four questions adds one. The same
  // number tells the delete button whether the page is empty and fills its message.
  const count = page.elements.length;
  // Finds the page by id when the edit runs and sends only the changed fields, so a title typed
  // here carries no old description along.
  const change = (part: Partial<Page>) => editForm(editPage(page.id, () => part));

  function move(step: 1 | -1): void {
    // The caller hears of the move before the edit is sent.
    onMove();
    // Uses the index of this render, with -1 towards the front. The arrows are disabled at the
    // ends, so the target stays within the list: of three pages the last has index 2 and can only
    // go to 1.
    editForm(movePage(index, step));
  }

  return (
    <SideSection
      title={t('surveys.builder.pageProps')}
      actions={
        <>
          <GlyphButton
            icon="arrow-left"
            label={t('surveys.builder.pageEarlier')}
            disabled={index === 0}
            onClick={() => move(-1)}
          />
          <GlyphButton
            icon="arrow-right"
            label={t('surveys.builder.pageLater')}
            disabled={index === schema.pages.length - 1}
            onClick={() => move(1)}
          />
          {schema.pages.length > 1 && (
            <DeleteButton
              name={page.title ?? ''}
              isEmpty={count === 0}
              label={t('surveys.builder.removePage')}
              message={t('surveys.builder.removePageMessage', { count })}
              confirmLabel={t('common.remove')}
              onDelete={() =>
                editForm(editPages((pages) => pages.filter(({ id }) => id !== page.id)))
              }
            />
          )}
        </>
      }
    >
      {index === 0 && (
        <>
          <Input
            label={t('surveys.builder.formTitle')}
            value={schema.title ?? ''}
            onChange={({ target: { value } }) => editForm((form) => ({ ...form, title: value }))}
          />
          <Input
            label={t('surveys.builder.formIntro')}
            value={schema.description ?? ''}
            onChange={({ target: { value } }) =>
              editForm((form) => ({ ...form, description: value }))
            }
          />
        </>
      )}
      <Input
        label={t('surveys.builder.pageTitle')}
        placeholder={t('surveys.form.pageN', { number: index + 1 })}
        value={page.title ?? ''}
        onChange={({ target }) => change({ title: target.value })}
      />
      <Textarea
        rows={2}
        label={t('surveys.fields.description')}
        value={page.description ?? ''}
        onChange={({ target }) => change({ description: target.value })}
      />
      <VisibilityField
        schema={schema}
        owner={page}
        onChange={(visibleIf) => change({ visibleIf })}
      />
      <p className="text-2xs text-foreground-subtle">
        {t('surveys.builder.elementsOnPage', { count })}
      </p>
    </SideSection>
  );
}
