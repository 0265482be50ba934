import type { ComponentType, ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { ReadView, type ReadViewProps } from '@/components/read-view';
import { AddRowButton, ConfirmDialog } from '@/components/ui';
import { GlyphButton } from '@/components/ui/glyph-button';
import { useKbLanguage } from '../hooks/use-kb-language';
import { type KBListWrites, useKBList } from '../hooks/use-kb-list';
import { KB_ITEMS, type KBLevel, type KBRow, kbTitle } from '../lib/kb-rows';
import type { InlineFormProps } from './inline-forms';
import { ReorderButtons } from './reorder-buttons';

interface KBListProps<Row, Fields> {
  level: KBLevel;
  parentId?: string;
  query: ReadViewProps<readonly Row[]>['read'];
  writes: KBListWrites<Fields>;
  Form: ComponentType<InlineFormProps<NoInfer<Row>, Fields>>;
  canAdd?: boolean;
  empty?: ReactNode;
  renderRow: (row: Row, controls: ReactNode) => ReactNode;
  /** Stays while the row is edited, with the drafts in it. */
  renderBelow?: (row: Row) => ReactNode;
}

/** A row that is deleted elsewhere while it is edited stays, so that its draft isn't lost. */
const withEdited = <Row extends KBRow>(rows: readonly Row[], edited: Row | undefined) =>
  edited && !rows.some(({ id }) => id === edited.id) ? [...rows, edited] : rows;

/** The siblings of one level, each of which is created, edited, moved and deleted in place. */
export function KBList<Row extends KBRow, Fields>(props: KBListProps<Row, Fields>) {
  const {
    level,
    parentId,
    query,
    writes,
    Form,
    canAdd = true,
    empty,
    renderRow,
    renderBelow,
  } = props;
  const { t } = useTranslation();
  const lang = useKbLanguage();
  const list = useKBList(level, parentId, query.data ?? [], writes);
  const item = KB_ITEMS[level];
  const form = list.form && (
    <Form
      initial={list.form.row}
      parentId={parentId}
      onDone={list.save}
      onCancel={list.closeForm}
    />
  );
  const controls = (row: Row, index: number, count: number) => (
    <span className="relative ml-auto flex shrink-0">
      <ReorderButtons index={index} count={count} onMove={list.move} />
      <GlyphButton
        icon="pencil"
        label={t(`kb.aria.edit${item}`)}
        onClick={() => list.openForm(row)}
      />
      <GlyphButton
        icon="trash"
        label={t(`kb.aria.delete${item}`)}
        onClick={() => list.setDoomed(row)}
      />
    </span>
  );

  return (
    <ReadView read={query}>
      {(rows) => (
        <div className="flex flex-col gap-2">
          {rows.length === 0 && !form && empty}
          <ul className="flex flex-col gap-1 empty:hidden">
            {withEdited(rows, list.form?.row).map((row, index) => (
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
            : canAdd && (
                <AddRowButton size="sm" onClick={() => list.openForm()}>
                  {t(`kb.form.new${item}`)}
                </AddRowButton>
              )}
          <ConfirmDialog
            open={list.doomed !== undefined}
            title={t('common.delete')}
            message={t('kb.confirm.deleteGeneric', {
              title: list.doomed && kbTitle(list.doomed, lang),
            })}
            confirmLabel={t('common.delete')}
            loading={list.isDeleting}
            onCancel={() => list.setDoomed(undefined)}
            onConfirm={list.confirmDelete}
          />
        </div>
      )}
    </ReadView>
  );
}
