/*
 * Lays out an administration page as a column in which only the body scrolls, so the header and
 * both bars stay in place. The shell keeps no state: search text, filters and selection belong to
 * the page, which passes them in with their callbacks. The filter bar appears if there is a search
 * or a filter, the selection bar once something is selected.
 */
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { Button } from '@/components/ui/button';
import { PageHeader } from '@/components/ui/page-header';
import { SearchInput } from '@/components/ui/search-input';
import { type IconName, UIcon } from '@/components/ui/uicon';
import { type AdminAction, AdminActionButton, AdminActionGroup } from './admin-actions';

/**
 * Lacks the id and the danger look of other actions, since there is only one and it always looks
 * the same.
 */
export interface AdminPrimaryAction
  extends Pick<AdminAction, 'label' | 'icon' | 'onClick' | 'disabled'> {
  readonly loading?: boolean;
}

export interface AdminSearchConfig {
  readonly value: string;
  readonly onChange: (text: string) => void;
  readonly placeholder?: string;
}

/**
 * The bar is hidden while `count` is 0, so a page can pass this at all times. The actions get no
 * ids from here: their own callbacks must know what is selected.
 */
export interface AdminShellSelectionConfig {
  readonly count: number;
  readonly actions: readonly AdminAction[];
  readonly onClear: () => void;
}

export interface AdminPageShellProps {
  title: string;
  subtitle?: string | undefined;
  icon?: IconName;
  primaryAction?: AdminPrimaryAction | undefined;
  secondaryActions?: readonly AdminAction[] | undefined;
  search?: AdminSearchConfig | undefined;
  filters?: ReactNode;
  selection?: AdminShellSelectionConfig | undefined;
  children: ReactNode;
}

/** The frame of every administration page: header, filter bar, selection bar, scrolling body. */
export function AdminPageShell({
  title,
  subtitle,
  icon,
  primaryAction,
  secondaryActions,
  search,
  filters,
  selection,
  children,
}: AdminPageShellProps) {
  // The classes of the body matter beyond its looks. `ListPager` searches upwards for
  // `overflow-y-auto` to scroll a new page to its top, and its negative offsets cancel the body's
  // `pb-6`; change them together.
  return (
    <div className="flex h-full flex-col">
      <PageHeader
        variant="compact"
        className="px-6"
        title={title}
        subtitle={subtitle}
        {...(icon && { icon: <UIcon name={icon} size={18} className="text-foreground-muted" /> })}
        actions={
          <>
            {secondaryActions && <AdminActionGroup actions={secondaryActions} />}
            {primaryAction && <PrimaryButton {...primaryAction} />}
          </>
        }
      />
      {(search || filters) && (
        <div className="flex flex-wrap items-center gap-3 px-6 py-3">
          {search && <SearchInput {...search} className="w-50 shrink-0" />}
          {filters}
        </div>
      )}
      {selection && selection.count > 0 && <SelectionBar {...selection} />}
      {/* The foot of a list with several pages never covers the row that has the focus. */}
      <div className="min-h-0 flex-1 overflow-y-auto px-6 pb-6 has-[nav]:scroll-pb-13">
        {children}
      </div>
    </div>
  );
}

/**
 * The icon gives way while `loading` is set. `onClick` is called without the click event, as its
 * type promises no argument.
 */
const PrimaryButton = ({
  label,
  icon,
  onClick,
  disabled = false,
  loading = false,
}: AdminPrimaryAction) => (
  <Button size="sm" disabled={disabled} loading={loading} onClick={() => onClick()}>
    {icon && !loading && <UIcon name={icon} size={12} />}
    {label}
  </Button>
);

/**
 * Clearing is set apart at the right edge, away from the actions that work on the selected rows.
 */
function SelectionBar({ count, actions, onClear }: AdminShellSelectionConfig) {
  const { t } = useTranslation();
  return (
    <div className="mx-4 flex h-9 shrink-0 items-center gap-3 rounded-control bg-surface-2 pl-2">
      <span className="font-medium">{t('admin.shell.selectedCount', { count })}</span>
      <AdminActionGroup actions={actions} />
      <span className="ml-auto">
        <AdminActionButton
          action={{ id: 'clear', label: t('admin.shell.clearSelection'), onClick: onClear }}
        />
      </span>
    </div>
  );
}
