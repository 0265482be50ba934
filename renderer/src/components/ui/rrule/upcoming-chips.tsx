/*
 * Shows the dates as badges in the order given; their times serve as keys, so they must differ.
 */
import { formatOccurrence } from '@/lib/rrule/rrule-utils';
import { Badge } from '../badge';

export function UpcomingChips({ occurrences }: { occurrences: readonly Date[] }) {
  return (
    <div className="flex flex-wrap gap-1">
      {occurrences.map((occurrence) => (
        <Badge key={occurrence.getTime()}>{formatOccurrence(occurrence)}</Badge>
      ))}
    </div>
  );
}
