/*
 * Lists the templates of one library and opens the chosen one in the editor next to the list. The
 * shelf hook merges the two reads, and its items carry a source and, if there is one, the server's
 * record. Opening an item, from the list, the new button or the editor itself, goes through one
 * function that remounts the editor with fresh state.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ReadView } from '@/components/read-view';
import { Button, EmptyState, ErrorState, Spinner, UIcon } from '@/components/ui';
import { useStudioShelf } from '../hooks/use-studio-reads';
import { newShelfItem, type ShelfItem, studioStatus } from '../lib/studio-shelf';
import { newStudioSource } from '../lib/studio-structure';
import { TemplateEditor, type TemplateEditorProps } from './template-editor';

/**
 * The shelf supplies these two itself; the rest is passed through to the editor unchanged.
 */
type TemplateShelfProps = Omit<TemplateEditorProps, 'opened' | 'onOpen'>;

/** A library's programs, the server's and this device's, beside the one that is open. */
export function TemplateShelf(props: TemplateShelfProps) {
  const { t } = useTranslation();
  const { items, templates, drafts } = useStudioShelf(props.scope);
  // The count serves as the editor's key. It goes up with each opening, so even the same item
  // opened again gets a new editor instead of one with leftover state.
  const [opened, setOpened] = useState<{ item: ShelfItem; count: number }>();
  const open = (item: ShelfItem) =>
    setOpened((before) => ({ item, count: (before?.count ?? 0) + 1 }));
  const openId = opened?.item.source.id;
  // Both reads must have succeeded before the list is called empty. While one is loading or has
  // failed, the general text is shown instead.
  const hasNone = templates.isSuccess && drafts.isSuccess && items.length === 0;

  // A click on the open row does nothing, as opening it again would remount the editor. The
  // attribute aria-current is left out instead of set to false, because the style matches its
  // presence, whatever its value.
  const row = (item: ShelfItem) => {
    // The source is compared with the record's by identity. Another object, or no record at all,
    // marks the row as existing on this device only in this state, after the status if there is
    // one.
    const { source, record } = item;
    return (
      <button
        key={source.id}
        type="button"
        title={source.name}
        aria-current={source.id === openId || undefined}
        onClick={() => source.id === openId || open(item)}
        className="-mx-2 rounded-control px-2 py-1.5 text-left hover:bg-surface-2 aria-[current]:bg-surface-2"
      >
        <span className="block truncate font-medium">{source.name}</span>
        <span className="block truncate text-2xs text-foreground-muted">
          {[
            record && t(`programStudio.${studioStatus(record)}`),
            source !== record?.source && t('programStudio.localOnly'),
          ]
            .filter(Boolean)
            .join(' · ')}
        </span>
      </button>
    );
  };

  // The rows wait for the drafts alone. The templates' spinner and error stand below them, so
  // local programmes can be opened even while the server's are loading or could not be read.
  return (
    <div className="grid grid-cols-[220px_minmax(0,1fr)] items-start gap-8">
      <nav aria-label={t('programStudio.section.templates')} className="flex flex-col">
        <Button
          variant="secondary"
          className="mb-2"
          onClick={() => open(newShelfItem(newStudioSource()))}
        >
          <UIcon name="plus" size={14} />
          {t('programStudio.newProgram')}
        </Button>
        <ReadView read={drafts}>{() => items.map(row)}</ReadView>
        {templates.isLoading && <Spinner size="sm" className="m-4 self-center" />}
        {templates.error && <ErrorState error={templates.error} onRetry={templates.refetch} />}
      </nav>
      {opened ? (
        <TemplateEditor {...props} key={opened.count} opened={opened.item} onOpen={open} />
      ) : (
        <EmptyState
          icon="clipboard"
          title={t(hasNone ? 'programStudio.noneTitle' : 'programStudio.emptyTitle')}
          description={t(hasNone ? 'programStudio.noneHint' : 'programStudio.emptyHint')}
        />
      )}
    </div>
  );
}
