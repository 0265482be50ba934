/*
 * Shows what opens above the page, and the states that stand in for content. Dialogs, Menu and
 * Floating each keep in state what is open and where, with null for closed; a button sets it, and
 * the layer is drawn from it. Toasts works differently: it calls sonner directly and keeps no
 * state. The actions inside the layers change no data, they close something or do nothing.
 */
import { useState } from 'react';
import { toast } from 'sonner';
import { Accordion, AccordionItem } from '@/components/ui/accordion';
import { AnchoredPopover } from '@/components/ui/anchored-popover';
import { Badge } from '@/components/ui/badge';
import { Button } from '@/components/ui/button';
import { ConfirmDialog } from '@/components/ui/confirm-dialog';
import { ContextMenu, type MenuEntry } from '@/components/ui/context-menu';
import { Dialog } from '@/components/ui/dialog';
import { EmptyState } from '@/components/ui/empty-state';
import { ErrorState } from '@/components/ui/error-state';
import { Segments } from '@/components/ui/segments';
import { Select } from '@/components/ui/select';
import { Tooltip } from '@/components/ui/tooltip';
import { UIcon } from '@/components/ui/uicon';
import { Specimen } from '../specimen';

/**
 * Four direct children, one for each column of the sheet. The accordion shows an item open from
 * the start, a closed one and a disabled one; the retry handlers are empty because there is no
 * request to repeat.
 */
export function Layers() {
  return (
    <>
      <div className="flex flex-col gap-7">
        <Dialogs />
        <Menu />
        <Floating />
        <Toasts />
      </div>
      <Specimen name="Accordion">
        <Accordion>
          <AccordionItem
            id="notes"
            title="Notes"
            icon={<UIcon name="file" size={18} />}
            badge={<Badge>3</Badge>}
            defaultOpen
          >
            <p className="text-foreground-muted">Prefers mornings. Travels every second week.</p>
          </AccordionItem>
          <AccordionItem id="goals" title="Goals" icon={<UIcon name="flag" size={18} />}>
            <p className="text-foreground-muted">Squat 100 kg until December.</p>
          </AccordionItem>
          <AccordionItem
            id="courses"
            title="Courses"
            icon={<UIcon name="book" size={18} />}
            disabled
          >
            <p>Nothing yet</p>
          </AccordionItem>
        </Accordion>
      </Specimen>
      <Specimen name="EmptyState">
        <EmptyState
          icon="clipboard"
          title="No check-ins yet"
          description="Answers appear here as soon as Mara sends her first one."
          action={
            <Button variant="secondary" size="sm">
              Assign a check-in
            </Button>
          }
        />
      </Specimen>
      <div className="flex flex-col gap-7">
        <Specimen name="ErrorState">
          <ErrorState message="The server did not answer in time." onRetry={() => {}} />
        </Specimen>
        <Specimen name="ErrorState, compact">
          <ErrorState variant="compact" message="Sleep could not be loaded." onRetry={() => {}} />
        </Specimen>
      </div>
    </>
  );
}

/**
 * The literal values give the kind state in Dialogs its type, so it can't hold a kind that has no
 * segment.
 */
const TEMPLATE_KINDS = [
  { value: 'workout', label: 'Workout' },
  { value: 'nutrition', label: 'Nutrition' },
  { value: 'supplement', label: 'Supplement' },
] as const;

/**
 * Both dialogs stay mounted and get open as a prop, unlike the menu and the popover below, which
 * exist only while shown. Cancel, assign and confirm all end in the same close.
 */
function Dialogs() {
  // One value instead of two flags: it names the open dialog, so the two can't be open together,
  // and null closes either.
  const [open, setOpen] = useState<'assign' | 'archive' | null>(null);
  // Lives outside the dialog, so the chosen kind is still set when the dialog is opened again.
  const [kind, setKind] = useState<(typeof TEMPLATE_KINDS)[number]['value']>('workout');
  const close = () => setOpen(null);
  return (
    <Specimen name="Dialog · ConfirmDialog">
      <div className="flex gap-2">
        <Button variant="secondary" onClick={() => setOpen('assign')}>
          Assign a template
        </Button>
        <Button variant="danger" onClick={() => setOpen('archive')}>
          Archive
        </Button>
      </div>
      <Dialog
        open={open === 'assign'}
        onClose={close}
        title="Assign a template"
        description="To 6 selected clients"
        footer={
          <>
            <Button variant="ghost" onClick={close}>
              Cancel
            </Button>
            <Button onClick={close}>Assign</Button>
          </>
        }
      >
        <Segments aria-label="Kind" options={TEMPLATE_KINDS} value={kind} onChange={setKind} />
        <div className="mt-4">
          <Select
            label="Template"
            options={[
              { value: '4', label: 'Upper/Lower 4 days' },
              { value: '3', label: 'Full body 3 days' },
            ]}
            defaultValue="4"
            hint="Clients keep their present plan until the new one starts."
          />
        </div>
      </Dialog>
      <ConfirmDialog
        open={open === 'archive'}
        title="Archive 6 contracts?"
        message="The clients keep their data. Their plans stop today."
        confirmLabel="Archive"
        onConfirm={close}
        onCancel={close}
      />
    </Specimen>
  );
}

/**
 * Stands in for each menu action, as only the look and the opening and closing are shown.
 */
const nothing = () => {};
/**
 * The outer list holds groups, the inner ones their entries. The dangerous entry has a group to
 * itself, apart from the four harmless ones.
 */
const TAB_MENU: readonly (readonly MenuEntry[])[] = [
  [
    { label: 'Pin', onSelect: nothing },
    { label: 'Pop out', onSelect: nothing },
    { label: 'Close', onSelect: nothing },
    { label: 'Close others', onSelect: nothing },
  ],
  [{ label: 'Close all', danger: true, onSelect: nothing }],
];

/**
 * The click position is both the place and the open flag. clientX and clientY count from the edge
 * of the window, not of the page, so scrolling doesn't enter into them. Clearing the position in
 * onClose unmounts the menu; the next click mounts a new one at its own point.
 */
function Menu() {
  const [at, setAt] = useState<{ x: number; y: number } | null>(null);
  return (
    <Specimen name="ContextMenu">
      <Button
        variant="secondary"
        onClick={(event) => setAt({ x: event.clientX, y: event.clientY })}
      >
        Open menu
      </Button>
      {at && <ContextMenu aria-label="Tab" at={at} groups={TAB_MENU} onClose={() => setAt(null)} />}
    </Specimen>
  );
}

/**
 * Holds the button elements themselves, since both layers take their anchor as an element and not
 * as a position. The card toggles: the first click stores the button, the second clears it. The
 * tooltip follows the pointer instead, set on enter and cleared on leave. The two states are
 * separate, so card and tooltip can show together.
 */
function Floating() {
  const [card, setCard] = useState<HTMLElement | null>(null);
  const [named, setNamed] = useState<HTMLElement | null>(null);
  return (
    <Specimen name="AnchoredPopover · Tooltip">
      <div className="flex gap-2">
        <Button variant="secondary" onClick={(event) => setCard(card ? null : event.currentTarget)}>
          Felix Hartmann
        </Button>
        <Button
          variant="ghost"
          size="icon"
          aria-label="Hide sidebar"
          onPointerEnter={(event) => setNamed(event.currentTarget)}
          onPointerLeave={() => setNamed(null)}
        >
          <UIcon name="arrow-left" />
        </Button>
      </div>
      {card && (
        <AnchoredPopover anchorEl={card} role="dialog" aria-label="Felix Hartmann" className="p-3">
          <p className="font-medium">Felix Hartmann</p>
          <p className="text-2xs text-foreground-muted">Coached by Ida Sommer</p>
        </AnchoredPopover>
      )}
      {named && <Tooltip anchorEl={named}>Hide sidebar</Tooltip>}
    </Specimen>
  );
}

/**
 * Needs a mounted Toaster to show anything, since sonner's toast functions only queue a message
 * and this component renders none.
 */
function Toasts() {
  // Fires one toast of each kind in a single click, so the stack can be seen too. The success
  // toast comes last and is therefore the newest. Each further click adds four more.
  const show = () => {
    toast.info('Undone: Delete set');
    toast.warning('You are offline. Changes are sent later.');
    toast.error('2 clients have no active contract and were left out');
    toast.success('Plan assigned to 6 clients');
  };
  return (
    <Specimen name="Toaster">
      <Button variant="secondary" onClick={show}>
        Show toasts
      </Button>
    </Specimen>
  );
}
