/*
 * Turns an event's tab and panel links into buttons, leaving out whichever is absent. The targets
 * serve as keys, so the two must differ.
 */
import { Button } from '@/components/ui';
import { trackUsage } from '@/lib/usage/reporting';
import type { EventLinks } from '../hooks/use-event-links';

interface CalendarQuickLinksProps {
  links: EventLinks;
  onLeave?: () => void;
}

export const CalendarQuickLinks = ({ links: { tab, panel }, onLeave }: CalendarQuickLinksProps) =>
  [tab, panel].map(
    (link) =>
      link && (
        <Button
          key={link.target}
          type="button"
          variant="ghost"
          size="sm"
          onClick={() => {
            trackUsage('calendar_quicklink', { target: link.target });
            // Comes before the link opens, so the popover is told to close first.
            onLeave?.();
            link.open();
          }}
        >
          {link.label}
        </Button>
      ),
  );
