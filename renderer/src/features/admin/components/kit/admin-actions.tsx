import { Button } from '@/components/ui/button';
import { pressedOnce } from '@/components/ui/remove-button';
import { type IconName, UIcon } from '@/components/ui/uicon';
import { cn } from '@/lib/cn';

/**
 * Has no styling of its own, so that no page can hide an action until it is hovered. In a narrow
 * `@container` its icon stands alone, and leaves the room to the figures.
 */
export interface AdminAction {
  readonly id: string;
  readonly label: string;
  readonly icon?: IconName;
  readonly onClick: () => void;
  readonly disabled?: boolean;
  readonly tone?: 'danger';
  readonly destructive?: boolean;
}

export const AdminActionButton = ({ action }: { action: AdminAction }) => (
  <Button
    ref={pressedOnce}
    type="button"
    variant="ghost"
    size="sm"
    title={action.label}
    disabled={action.disabled}
    onClick={() => action.onClick()}
    className={cn(
      'font-normal',
      action.tone === 'danger' && 'text-danger-ink hover:text-danger-ink',
    )}
  >
    {action.icon && <UIcon name={action.icon} size={14} />}
    <span className={cn(action.icon && '@max-3xl:sr-only')}>{action.label}</span>
  </Button>
);

/** Destructive actions come last: the first button is the one pressed by reflex. */
export const AdminActionGroup = ({ actions }: { actions: readonly AdminAction[] }) => (
  <div className="flex items-center justify-end gap-1">
    {[...actions]
      .sort((a, b) => Number(a.destructive ?? false) - Number(b.destructive ?? false))
      .map((action) => (
        <AdminActionButton key={action.id} action={action} />
      ))}
  </div>
);
