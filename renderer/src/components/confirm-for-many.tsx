/*
 * Puts an action on many items behind a confirmation. useForMany keeps track of who is left, runs
 * the action and reports a failure, and the dialog only displays that state.
 */
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { type ForEach, type ForManyProps, type Named, useForMany } from '@/hooks/use-for-many';
import { Concerned } from './concerned';
import { ConfirmDialog } from './ui/confirm-dialog';

interface ConfirmForManyProps<Item extends Named, Result>
  extends ForManyProps<Item>,
    ForEach<Item, Result> {
  /**
   * Gets the number of those still left, so the title can change after a partial failure.
   */
  title: (count: number) => string;
  /** What ends with it. */
  message: ReactNode;
  confirmLabel: string;
}

/** Asks before something is done to many. It stays open for those for whom it failed. */
export function ConfirmForMany<Item extends Named, Result>({
  items,
  title,
  message,
  confirmLabel,
  onClose,
  ...each
}: ConfirmForManyProps<Item, Result>) {
  const { t } = useTranslation();
  // A failure text replaces the names in the message and turns the confirm button into a retry.
  const { left, failure, isBusy, run, close } = useForMany({ items, onClose });
  return (
    <ConfirmDialog
      open
      variant="primary"
      title={title(left.length)}
      message={
        <>
          <Concerned left={left} failure={failure} />
          <span className="mt-2 block">{message}</span>
        </>
      }
      confirmLabel={failure ? t('common.retry') : confirmLabel}
      loading={isBusy}
      onConfirm={() => run(each)}
      onCancel={close}
    />
  );
}
