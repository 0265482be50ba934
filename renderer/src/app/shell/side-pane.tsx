import { type ReactNode, type RefObject, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { useLayer } from '@/components/ui/use-layer';
import { useCompactWindow } from '@/hooks/use-compact-window';
import { cn } from '@/lib/cn';
import { ViewActivity } from '@/lib/query/view-activity';
import { ResizeHandle } from './resize-handle';

interface SidePaneProps {
  side: 'left' | 'right';
  label: string;
  visible: boolean;
  width: number;
  /** Without it the width is fixed. */
  onResize?: (width: number) => void;
  /** Escape or a press beside it, while it covers the page. */
  onDismiss: () => void;
  children: ReactNode;
}

/** A column beside the page; in a narrow window it overlays it. Hidden, it keeps its state. */
export function SidePane({
  side,
  label,
  visible,
  width,
  onResize,
  onDismiss,
  children,
}: SidePaneProps) {
  const { t } = useTranslation();
  const covers = useCompactWindow() && visible;
  const paneRef = useRef<HTMLElement>(null);
  return (
    <>
      <aside
        ref={paneRef}
        aria-label={label}
        tabIndex={covers ? -1 : undefined}
        hidden={!visible}
        style={{ width }}
        className={cn(
          'flex shrink-0 flex-col border-hairline bg-background outline-none',
          side === 'left' ? 'left-0 border-r' : 'right-0 border-l',
          covers ? 'absolute inset-y-0 z-overlay max-w-[90vw]' : 'relative max-w-2/5',
        )}
      >
        <ViewActivity active={visible}>{children}</ViewActivity>
        {onResize && (
          <ResizeHandle
            edge={side === 'left' ? 'right' : 'left'}
            label={t('shell.resize', { panel: label })}
            size={width}
            min={200}
            max={560}
            onResize={onResize}
          />
        )}
      </aside>
      {covers && <Cover paneRef={paneRef} onDismiss={onDismiss} />}
    </>
  );
}

interface CoverProps {
  paneRef: RefObject<HTMLElement | null>;
  onDismiss: () => void;
}

/** Keeps the page below out of reach. */
function Cover({ paneRef, onDismiss }: CoverProps) {
  useLayer(paneRef, onDismiss);
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the keyboard's way out is Escape
    <div
      className="absolute inset-0 z-dropdown bg-backdrop"
      onMouseDown={(event) => {
        event.preventDefault(); // otherwise the press takes the focus that closing restores
        onDismiss();
      }}
    />
  );
}
