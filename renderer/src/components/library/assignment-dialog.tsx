/*
 * Offers up to three ways to give a client a plan, as tabs over content that the caller supplies.
 * The panel owns which tab is shown and how Enter, Escape and the close button behave, while the
 * assigning itself lies with the caller's callbacks and footer. The outer component mounts the
 * panel when `open` is set and unmounts it after, so each opening starts with fresh state. While
 * `submitting` is set, tabs, fields and closing are locked together.
 */
import { type KeyboardEvent, type ReactNode, useId, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useEditorFocus } from '@/hooks/use-editor-focus';
import { DialogHolds } from '@/hooks/use-held-dialog';
import { useKeyboard } from '@/hooks/use-keyboard';
import { cn } from '@/lib/cn';
import { topDialogSurface } from '@/lib/dialog-surface';
import { GlyphButton } from '../ui/glyph-button';
import { TabStrip } from '../ui/tabs';

/**
 * The order here is that of the tabs, and it decides which one steps in when the chosen one is
 * hidden. The ids also serve as modes and as keys of the translations.
 */
const TABS = [
  { id: 'template', icon: 'copy' },
  { id: 'create', icon: 'plus' },
  { id: 'copy', icon: 'user-group-3' },
] as const;

/** Where Enter has no other meaning: in a field of one line, and on the chosen template. */
const FINISHED = 'input:not([role=combobox], [type=radio]:not(:checked))';

export type AssignmentMode = (typeof TABS)[number]['id'];

export interface AssignmentDialogProps {
  open: boolean;
  title: string;
  onClose: () => void;
  fromTemplateContent?: ReactNode;
  createNewContent?: ReactNode;
  copyFromClientContent?: ReactNode;
  /**
   * Stands outside the locked fieldset, so the caller has to disable these buttons while
   * submitting.
   */
  footerActions?: ReactNode;
  /**
   * Left out, it is 'template' if there is template content and otherwise 'create'. It is read
   * when the panel mounts, and later changes have no effect.
   */
  defaultMode?: AssignmentMode;
  hideModes?: readonly AssignmentMode[];
  /**
   * Called when the user moves to another tab, not for the first mode nor when hiding a mode
   * forces a different one.
   */
  onModeChange?: (mode: AssignmentMode) => void;
  /** Assigns, as the button in the footer does. */
  onEnter?: () => void;
  /** Locks the tabs, their content and closing. */
  submitting?: boolean;
  className?: string;
}

/** Assigns a plan to a client. Despite its name it's a panel in the caller's surface, not modal. */
export const AssignmentDialog = ({ open, ...panel }: AssignmentDialogProps) =>
  open ? <AssignmentPanel {...panel} /> : null;

function AssignmentPanel({
  title,
  onClose,
  fromTemplateContent,
  createNewContent,
  copyFromClientContent,
  footerActions,
  defaultMode = fromTemplateContent ? 'template' : 'create',
  hideModes = [],
  onModeChange,
  onEnter,
  submitting = false,
  className,
}: Omit<AssignmentDialogProps, 'open'>) {
  const { t } = useTranslation();
  const panelId = useId();
  const body = useRef<HTMLDivElement>(null);
  useEditorFocus(body);
  const [chosen, setChosen] = useState(defaultMode);
  const tabs = TABS.filter(({ id }) => !hideModes.includes(id));
  // Worked out at each render, so `chosen` survives and applies again once its tab is back. With
  // 'template' chosen but hidden, 'create' is shown; with all three hidden, the chosen mode stays.
  const mode = hideModes.includes(chosen) ? (tabs[0]?.id ?? chosen) : chosen;
  // One of these is mounted at a time, so state kept inside a tab's content is lost when the user
  // leaves that tab.
  const content = {
    template: fromTemplateContent,
    create: createNewContent,
    copy: copyFromClientContent,
  };

  function onKeyDown(event: KeyboardEvent): void {
    const { key, target, currentTarget } = event;
    // A field that has used Enter itself calls preventDefault, and an Enter that ends the
    // composing of a character by an input method isn't meant as a command.
    if (key !== 'Enter' || event.defaultPrevented || event.nativeEvent.isComposing) return;
    // What one of the fields has opened is elsewhere in the document.
    const isHere = target instanceof Element && currentTarget.contains(target);
    // React passes events from portals up the component tree, hence the check of the real
    // document. A text field or a checked radio button calls onEnter; an unchecked radio, a
    // combobox, a textarea or a button doesn't. The panel can't tell whether the plan is ready to
    // assign, so the caller must check that.
    if (isHere && target.matches(FINISHED)) onEnter?.();
  }

  // Shared with the content through DialogHolds: while the count is above zero, Escape doesn't
  // close the panel. A ref is enough, as it is read at the key press and nothing is drawn from it.
  const holds = useRef(0);
  // Under a modal dialog the key belongs to that dialog.
  useKeyboard('escape', () => topDialogSurface() || holds.current > 0 || onClose(), {
    label: t('common.close'),
    enabled: !submitting,
    preventDefault: false,
  });

  return (
    <section
      aria-label={title}
      className={cn('flex flex-col rounded-card border border-hairline p-4', className)}
    >
      <header className="-mt-1 -mr-1 mb-2 flex items-center gap-2">
        <h3 className="min-w-0 flex-1 truncate font-semibold">{title}</h3>
        <GlyphButton
          icon="close"
          label={t('common.close')}
          disabled={submitting}
          onClick={onClose}
        />
      </header>
      <div ref={body}>
        <TabStrip
          tabs={tabs.map((tab) => ({ ...tab, label: t(`assignmentDialog.${tab.id}`) }))}
          value={mode}
          panelId={panelId}
          disabled={submitting}
          className="gap-4"
          onChange={(next) => {
            // Stored even if `next` is already on show, since `mode` may be standing in for a
            // hidden choice. The caller hears of it just when the visible tab changes.
            setChosen(next);
            if (next !== mode) onModeChange?.(next);
          }}
        />
        <div
          id={panelId}
          role="tabpanel"
          aria-label={t(`assignmentDialog.${mode}`)}
          className="mt-4"
        >
          <fieldset disabled={submitting} onKeyDown={onKeyDown} className="min-w-0">
            <DialogHolds value={holds}>{content[mode]}</DialogHolds>
          </fieldset>
        </div>
      </div>
      {footerActions && <footer className="mt-4 flex justify-end gap-3">{footerActions}</footer>}
    </section>
  );
}
