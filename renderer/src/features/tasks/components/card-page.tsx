/*
 * Lays out a page of cards for any item that has an id and a description, and leaves what is
 * particular to an item to the callbacks of its caller. Search text, filters and items arrive as
 * props, and nothing is filtered here: typing goes out through `onSearch`, and the caller passes
 * the new items. The page hands its whole props object on to each card as `options`. Rights on
 * `table` are read in both places, for creating on the page and for editing and deleting on the
 * card.
 */
import type { HTMLAttributes, ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { DeleteButton, type DeleteTexts } from '@/components/delete-button';
import { PageFrame } from '@/components/layout/page-frame';
import { EmptyLibrary } from '@/components/library/empty-library';
import { LibraryDescription } from '@/components/library/library-description';
import type { TemplateFolders } from '@/components/library/use-template-folders';
import { ReadView } from '@/components/read-view';
import { Button, EmptyState, SearchInput, UIcon } from '@/components/ui';
import { GlyphButton } from '@/components/ui/glyph-button';
import type { IconName } from '@/components/ui/uicon';
import { useTablePermission } from '@/hooks/use-table-permission';
import type { QueryState } from '../hooks/use-company-rows';

/**
 * The least a card needs: `id` is the React key and the argument of `onDelete`, so it must be
 * unique in the list. An empty description leaves its paragraph out.
 */
interface CardItem {
  readonly id: string;
  readonly description: string;
}

/**
 * What a single card needs from the page's caller. It is kept apart from the page's own props so
 * that a card depends on nothing else, though it receives the full object.
 */
interface CardOptions<Item> {
  /** Its rights decide which controls are offered. */
  table: string;
  nameOf: (item: Item) => string;
  iconOf: (item: Item) => IconName;
  /** An item that this user may not change, whatever the table allows. */
  isLocked?: (item: Item) => boolean;
  renderBody: (item: Item) => ReactNode;
  /**
   * Spread after the card's `aria-label` and before its `className`. A label given here replaces
   * the item's name, but a class name given here has no effect.
   */
  cardProps?: (item: Item) => HTMLAttributes<HTMLElement>;
  /**
   * Spread after the item's name and before the delete handler, so these texts cannot replace
   * `onDelete`.
   */
  deleteTexts?: (item: Item) => DeleteTexts;
  /** Called with null for a new item. */
  onEdit: (item: Item | null) => void;
  onDelete: (id: string) => Promise<unknown>;
}

interface CardPageProps<Item> extends CardOptions<Item> {
  title: string;
  createLabel: string;
  /** Shown to a role that may not create. */
  readOnlyHint?: string;
  emptyText: string;
  search: string;
  onSearch: (text: string) => void;
  /** Chips beside the search. */
  filters?: ReactNode;
  /**
   * Set this when something other than the search narrows the list. Otherwise an empty result
   * reads as if nothing had been created yet.
   */
  isFiltered?: boolean;
  /** Of a template library, whose list may show one of them. */
  folders?: TemplateFolders;
  /**
   * Counts as a result once `query.hasData` is true. Until then the read view gets undefined in
   * its place, so an empty array during the first load does not bring up the empty note.
   */
  items: readonly Item[];
  query: QueryState;
  children?: ReactNode;
  footer?: ReactNode;
}

/** A searchable grid of cards that can be created, edited and deleted. */
export function CardPage<Item extends CardItem>(props: CardPageProps<Item>) {
  const { t } = useTranslation();
  const { query, search } = props;
  const { canCreate } = useTablePermission(props.table);
  // Yields a falsy value instead of a button for a role that may not create, so both callers can
  // place the result as it is. The header uses the default variant, the empty note the secondary
  // one.
  const createButton = (variant?: 'secondary') =>
    canCreate && (
      <Button variant={variant} onClick={() => props.onEdit(null)}>
        <UIcon name="plus" size={14} />
        {props.createLabel}
      </Button>
    );
  const nothingYet = {
    icon: 'check-square',
    title: t('tasks.form.empty'),
    description: props.emptyText,
    action: createButton('secondary'),
  } as const;
  // The order matters: a search or filter without a match must not claim that nothing exists. With
  // no items, "abc" gives the nothing-found note, while "  " is trimmed to nothing and, unless
  // `isFiltered` is set, gives the note with the create button. Only then does it matter whether
  // the page has template folders.
  function emptyNote() {
    if (props.isFiltered || search.trim())
      return <EmptyState icon="search" title={t('common.nothingFound')} />;
    if (!props.folders) return <EmptyState {...nothingYet} />;
    return <EmptyLibrary folders={props.folders} isNarrowed={false} {...nothingYet} />;
  }
  return (
    <PageFrame
      title={props.title}
      subtitle={!canCreate && props.readOnlyHint}
      actions={createButton()}
    >
      <div className="flex flex-wrap items-center gap-1">
        <SearchInput
          value={search}
          onChange={props.onSearch}
          placeholder={t('common.search')}
          className="mr-2 w-80"
        />
        {props.filters}
      </div>
      {props.children}
      <ReadView read={{ ...query, data: query.hasData ? props.items : undefined }}>
        {(items) =>
          items.length === 0 ? (
            emptyNote()
          ) : (
            <div className="grid grid-cols-[repeat(auto-fill,minmax(316px,1fr))] gap-3">
              {items.map((item) => (
                <Card key={item.id} item={item} options={props} />
              ))}
            </div>
          )
        }
      </ReadView>
      {props.footer}
    </PageFrame>
  );
}

function Card<Item extends CardItem>({
  item,
  options,
}: {
  item: Item;
  options: CardOptions<Item>;
}) {
  const { t } = useTranslation();
  const { canEdit, canDelete } = useTablePermission(options.table);
  const name = options.nameOf(item);
  // Undefined when the caller gives no `isLocked`, which counts as unlocked. A lock hides both
  // editing and deleting, even where the table grants them.
  const isLocked = options.isLocked?.(item);
  return (
    <article
      aria-label={name}
      {...options.cardProps?.(item)}
      className="flex flex-col gap-2 rounded-card border border-hairline p-4"
    >
      <header className="flex h-6 items-center gap-1">
        <UIcon
          name={options.iconOf(item)}
          size={16}
          className="mr-1 shrink-0 text-foreground-muted"
        />
        <h2 className="flex-1 truncate font-medium" title={name}>
          {name}
        </h2>
        {canEdit && !isLocked && (
          <GlyphButton
            icon="pencil"
            label={t('common.edit')}
            onClick={() => options.onEdit(item)}
          />
        )}
        {canDelete && !isLocked && (
          <DeleteButton
            name={name}
            {...options.deleteTexts?.(item)}
            onDelete={() => options.onDelete(item.id)}
          />
        )}
      </header>
      {item.description && (
        <LibraryDescription description={item.description}>
          <p className="wrap-anywhere line-clamp-2 text-foreground-muted">{item.description}</p>
        </LibraryDescription>
      )}
      <div className="mt-auto flex flex-wrap items-center gap-2 text-2xs text-foreground-muted">
        {options.renderBody(item)}
      </div>
    </article>
  );
}
