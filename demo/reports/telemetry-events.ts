/*
 * Keeps a user's telemetry events as one list for each kind. Appending reads the list again and
 * replaces the whole document, with the earlier events in front.
 */
import { isRecord, type UnknownRecord } from '@shared/core/guards';
import type { Documents } from '../company/documents';

type TelemetryKind = 'product-usage' | 'app-opened' | 'search-events';

export function eventsOf(documents: Documents, kind: TelemetryKind, userId: string) {
  const { events } = documents.read(kind, userId);
  // Gives an empty list when none is stored yet.
  return Array.isArray(events) ? events.filter(isRecord) : [];
}

export function keepEvents(
  documents: Documents,
  kind: TelemetryKind,
  userId: string,
  events: readonly UnknownRecord[],
): void {
  documents.replace(kind, userId, { events: [...eventsOf(documents, kind, userId), ...events] });
}
