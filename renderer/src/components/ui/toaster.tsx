import type { MouseEvent } from 'react';
import { useTranslation } from 'react-i18next';
import { Toaster as Sonner, toast } from 'sonner';
import { onAccountReset } from '@/stores/account-reset';
import { UIcon } from './uicon';

// What they say is for the eyes of the account that has just left.
onAccountReset(() => toast.dismiss());

/** Whoever puts a message away while typing goes on typing. Its text can still be marked. */
function keepFocus(event: MouseEvent): void {
  if (event.target instanceof Element && event.target.closest('button')) event.preventDefault();
}

/** Where short messages appear; `toast` of `sonner` sends them. */
export function Toaster() {
  const { t } = useTranslation();
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only keeps presses from taking the focus
    <div className="contents" onMouseDown={keepFocus}>
      <Sonner
        // Over the title bar, where there is nothing to press: forms end at the bottom right. Each is as
        // wide as its text, up to the bar's button, since a second line would cover the tabs.
        position="top-center"
        offset={0}
        mobileOffset={0}
        closeButton
        containerAriaLabel={t('common.messages')}
        gap={12}
        visibleToasts={4}
        // The library's own sheet is outside the layers; only an important class reaches past it.
        className="z-toast! font-sans! w-[calc(100vw-160px)]!"
        icons={{
          success: <UIcon name="check-circle" className="text-success-ink" />,
          error: <UIcon name="alert-triangle" className="text-danger-ink" />,
          warning: <UIcon name="alert-triangle" className="text-warning-ink" />,
          info: <UIcon name="info-circle" className="text-info-ink" />,
          close: <UIcon name="close" size={14} />,
        }}
        toastOptions={{
          unstyled: true,
          closeButtonAriaLabel: t('common.close'),
          classNames: {
            // Those behind the first peek out over the tabs, and would unfold over them at a press.
            toast:
              'inset-x-0 mx-auto flex w-fit max-w-full items-start gap-3 rounded-b-card bg-floating px-3 py-2 text-foreground shadow-floating data-[front=false]:data-[expanded=false]:pointer-events-none data-[front=false]:data-[expanded=false]:w-24 data-[front=false]:data-[expanded=false]:*:opacity-0',
            icon: 'flex h-5 shrink-0 items-center',
            content: 'min-w-0 flex-1',
            description: 'text-foreground-muted',
            actionButton: 'shrink-0 font-medium text-accent-ink',
            closeButton:
              '-mx-1 order-last grid size-5 shrink-0 place-items-center rounded-inner text-foreground-muted hover:text-foreground',
          },
        }}
      />
    </div>
  );
}
