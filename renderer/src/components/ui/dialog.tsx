import { type ReactNode, type SyntheticEvent, useId, useLayoutEffect, useRef } from 'react';
import { createPortal } from 'react-dom';
import { useTranslation } from 'react-i18next';
import { DialogHolds } from '@/hooks/use-held-dialog';
import { cn } from '@/lib/cn';
import { isBehind, topDialogSurface } from '@/lib/dialog-surface';
import { ignoreRestOfDoubleClick } from '@/lib/input/double-click';
import { keepTabInside, tabStops } from '@/lib/input/tab-stops';
import { useViewActive } from '@/lib/query/view-activity';
import { Button } from './button';
import { UIcon } from './uicon';
import { useFocusReturn } from './use-focus-return';

const SIZES = {
  standard: 'max-w-[480px]',
  wide: 'max-w-[720px]',
  large: 'max-w-[1100px]',
} as const;

export interface DialogProps {
  open: boolean;
  /** Escape, the backdrop and the close button ask for it; the caller closes. */
  onClose: () => void;
  title?: ReactNode;
  /** Names a dialog that shows no title. */
  'aria-label'?: string;
  description?: ReactNode;
  children: ReactNode;
  /** Actions, at the right. */
  footer?: ReactNode;
  size?: keyof typeof SIZES;
  /** Replaces the body's own layout, for panels that scroll and end by themselves. */
  bodyClassName?: string;
  hideClose?: boolean;
  /** False while something runs: Escape and the backdrop then do nothing. */
  dismissable?: boolean;
  className?: string;
  role?: 'dialog' | 'alertdialog';
}

const stay = (event: SyntheticEvent) => event.stopPropagation();

/** The one modal surface. */
export function Dialog({ open, ...shown }: DialogProps) {
  return open ? createPortal(<OpenDialog {...shown} />, document.body) : null;
}

function OpenDialog({
  onClose,
  title,
  'aria-label': label,
  description,
  children,
  footer,
  size = 'standard',
  bodyClassName,
  hideClose = false,
  dismissable = true,
  className,
  role = 'dialog',
}: Omit<DialogProps, 'open'>) {
  const { t } = useTranslation();
  const id = useId();
  const titleId = `${id}-title`;
  const aboutId = `${id}-about`;
  const surfaceRef = useRef<HTMLElement>(null);
  const holds = useRef(0);
  const dismiss = () => {
    if (dismissable && holds.current === 0) onClose();
  };
  // Ctrl+Tab works under a dialog: it then waits, hidden, for its own tab to come back.
  const isShown = useViewActive();
  const lastFocused = useRef<Element>(null);
  useFocusReturn(surfaceRef);
  useLayoutEffect(() => {
    const surface = surfaceRef.current;
    if (!isShown || !surface || surface.contains(document.activeElement)) return;
    const stops = tabStops(surface);
    (stops.find((stop) => stop === lastFocused.current) ?? stops[0] ?? surface).focus();
  }, [isShown]);
  useDialogKeys(surfaceRef, dismiss);
  useLayoutEffect(() => {
    ignoreRestOfDoubleClick();
    return ignoreRestOfDoubleClick;
  }, []);

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: the keyboard's way out is Escape
    <div
      hidden={!isShown}
      className="fixed inset-0 z-modal flex items-center justify-center bg-backdrop p-6"
      // On the press: a selection dragged out of the surface ends as a click out here.
      onMouseDown={(event) => {
        if (event.target !== event.currentTarget || event.button !== 0) return;
        event.preventDefault(); // otherwise the press takes the focus that closing restores
        dismiss();
      }}
      // The dialog is not part of what surrounds its opener, such as a row or a form.
      onClick={stay}
      onSubmit={stay}
    >
      <section
        ref={surfaceRef}
        data-shared-dialog-surface={isShown ? '' : undefined}
        role={role}
        aria-label={label}
        aria-labelledby={title ? titleId : undefined}
        aria-describedby={description || role === 'alertdialog' ? aboutId : undefined}
        tabIndex={-1}
        onFocus={({ target }) => {
          lastFocused.current = target;
        }}
        className={cn(
          'flex max-h-full w-full min-w-0 flex-col rounded-dialog bg-surface-1 shadow-floating outline-none',
          SIZES[size],
          className,
        )}
      >
        {title && (
          <header className="flex items-start gap-4 px-4 pt-4 pb-2">
            <div className="min-w-0 flex-1">
              <h2 id={titleId} className="wrap-anywhere font-semibold text-sm">
                {title}
              </h2>
              {description && (
                <p id={aboutId} className="wrap-anywhere text-foreground-muted">
                  {description}
                </p>
              )}
            </div>
            {!hideClose && (
              <Button
                type="button"
                variant="ghost"
                size="icon"
                aria-label={t('common.close')}
                title={t('common.close')}
                onClick={onClose}
                className="size-7"
              >
                <UIcon name="close" size={14} />
              </Button>
            )}
          </header>
        )}
        <div
          id={description ? undefined : aboutId}
          // Half of the room stays when the body scrolls, so that nothing is cut at a button.
          className={bodyClassName ?? 'min-h-0 overflow-y-auto px-4 py-2 first:pt-4 last:pb-4'}
        >
          <DialogHolds value={holds}>{children}</DialogHolds>
        </div>
        {footer && <footer className="flex justify-end gap-3 px-4 pt-2 pb-4">{footer}</footer>}
      </section>
    </div>
  );
}

/** Escape and Tab, handled by the topmost dialog only. */
function useDialogKeys(surfaceRef: { readonly current: HTMLElement | null }, dismiss: () => void) {
  useLayoutEffect(() => {
    const onKeyDown = (event: KeyboardEvent) => {
      const surface = surfaceRef.current;
      if (!surface || topDialogSurface() !== surface || event.isComposing) return;
      // With Ctrl, it has just brought the dialog's tab back.
      if (event.key === 'Tab' && !event.ctrlKey) keepFocusInside(surface, event);
      if (event.key !== 'Escape') return;
      // Once this one is gone, the next would be the topmost and take the same press.
      event.stopImmediatePropagation();
      dismiss();
    };
    document.addEventListener('keydown', onKeyDown);
    return () => document.removeEventListener('keydown', onKeyDown);
  });
}

/** Tab cycles within the dialog, or within the card above it that has the focus. */
function keepFocusInside(surface: HTMLElement, event: KeyboardEvent) {
  const card = [...document.body.children].find(
    (layer) => layer.contains(document.activeElement) && isBehind(surface, layer),
  );
  keepTabInside(card instanceof HTMLElement ? card : surface, event);
}
