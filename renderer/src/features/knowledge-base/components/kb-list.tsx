/*
 * Draws one level of the knowledge base as a list that is edited in place. The state of the open
 * form and of the row awaiting deletion comes from useKBList, while the caller supplies the read,
 * the writes, the form component and the look of a row. Rows from the query pass through
 * useRowsInUse, which keeps those with open input. The single form element then replaces the row
 * it edits or, for a new row, the add button at the end.
 */
import { type ComponentType, type ReactNode, useContext } from 'react';
import { useTranslation } from 'react-i18next';
import { ReadView, type ReadViewProps } from '@/components/read-view';
import { AddRowButton, ConfirmDialog } from '@/components/ui';
import { GlyphButton } from '@/components/ui/glyph-button';
import { RemoveButton } from '@/components/ui/remove-button';
import { useRowsInUse } from '@/hooks/use-rows-in-use';
import { useKbLanguage } from '../hooks/use-kb-language';
import { type KBListWrites, useKBList } from '../hooks/use-kb-list';
import { KBHeldScopesContext, liesIn } from '../lib/kb-draft-navigation';
import { KB_ITEMS, type KBLevel, type KBRow, kbTitle } from '../lib/kb-rows';
import type { InlineFormProps } from './inline-forms';
import { ReorderButtons } from './reorder-buttons';

interface KBListProps<Row, Fields> {
  level: KBLevel;
  /**
   * Absent for categories, which are the top level. At any other level its absence also removes
   * the add button, since a new row would have no parent to go into.
   */
  parentId?: string | undefined;
  query: ReadViewProps<readonly Row[]>['read'];
  writes: KBListWrites<Fields>;
  /**
   * NoInfer makes the row type come from the query and the render functions, so that a form for a
   * different row is a type error and doesn't widen the type.
   */
  Form: ComponentType<InlineFormProps<NoInfer<Row>, Fields>>;
  empty?: ReactNode;
  /**
   * The caller decides where the move, edit and delete buttons go. They aren't drawn while the row
   * is being edited, as the form stands in its place.
   */
  renderRow: (row: Row, controls: ReactNode) => ReactNode;
  /** Stays while the row is edited, with the drafts in it. */
  renderBelow?: (row: Row) => ReactNode;
  /** The scopes of the forms that close with this row. */
  scopesIn?: (row: Row) => readonly string[];
}

/** The siblings of one level, each of which is created, edited, moved and deleted in place. */
export function KBList<Row extends KBRow, Fields extends object>(props: KBListProps<Row, Fields>) {
  const {
    level,
    parentId,
    query,
    writes,
    Form,
    empty,
    renderRow,
    renderBelow,
    scopesIn = () => [],
  } = props;
  const { t } = useTranslation();
  const lang = useKbLanguage();
  // The query may have no data yet, so the list starts from an empty array. The hook still has to
  // run on each render, before ReadView decides what to show.
  const list = useKBList(level, parentId, query.data ?? [], writes, scopesIn);
  // Scopes held by forms anywhere under the guard, including those in lists nested below a row. A
  // row counts as in use if one of them lies in its own scopes.
  const heldScopes = useContext(KBHeldScopesContext);
  // A row that is deleted elsewhere stays while something is written in it.
  const shownRows = useRowsInUse(
    query.data ?? [],
    (row) =>
      row.id === list.form?.row?.id || heldScopes.some((scope) => liesIn(scopesIn(row), scope)),
  );
  // Completes the translation keys for the buttons and the dialog. Deleting anything but a lesson
  // adds a second sentence to the question.
  const item = KB_ITEMS[level];
  // One element serves both cases: list.form with a row edits that row, list.form without one
  // creates a new row, and no list.form means that nothing is open.
  const form = list.form && (
    <Form
      initial={list.form.row}
      parentId={parentId}
      onDone={list.save}
      onCancel={list.closeForm}
    />
  );
  // The buttons only start an action. Deletion goes from askDelete, which marks the row, through
  // the dialog to confirmDelete, or back through keep.
  const controls = (row: Row, index: number, count: number) => (
    <span className="relative ml-auto flex shrink-0">
      <ReorderButtons index={index} count={count} onMove={list.move} />
      <GlyphButton
        icon="pencil"
        label={t(`kb.aria.edit${item}`)}
        onClick={() => list.openForm(row)}
      />
      <RemoveButton
        icon="trash"
        label={t(`kb.aria.delete${item}`)}
        onClick={() => list.askDelete(row)}
      />
    </span>
  );

  // What renderBelow returns sits outside the switch between row and form, so opening the form
  // doesn't unmount the nested lists and their drafts.
  return (
    <ReadView read={query}>
      {(rows) => (
        <div className="flex flex-col gap-2">
          {shownRows.length === 0 && !form && empty}
          <ul className="flex flex-col gap-1 empty:hidden">
            {shownRows.map((row, index) => (
              <li key={row.id}>
                {list.form?.row?.id === row.id
                  ? form
                  : renderRow(row, controls(row, index, rows.length))}
                {renderBelow?.(row)}
              </li>
            ))}
          </ul>
          {list.form && !list.form.row
            ? form
            : (level === 'categories' || parentId) && (
                <AddRowButton size="sm" onClick={() => list.openForm()}>
                  {t(`kb.form.new${item}`)}
                </AddRowButton>
              )}
          <ConfirmDialog
            open={list.doomed !== undefined}
            title={t('common.delete')}
            message={
              <>
                {t('common.deleteNamed', { name: list.doomed && kbTitle(list.doomed, lang) })}{' '}
                {item !== 'Lesson' && t(`kb.confirm.delete${item}`)}
              </>
            }
            confirmLabel={t('common.delete')}
            loading={list.isDeleting}
            onCancel={list.keep}
            onConfirm={list.confirmDelete}
          />
        </div>
      )}
    </ReadView>
  );
}
