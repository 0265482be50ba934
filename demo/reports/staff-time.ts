/*
 * Keeps each person's spans of screen time in one document and checks them with the same schema on
 * the way in and out. Someone without a document has an empty list.
 */
import { z } from 'zod';
import type { Documents } from '../company/documents';

export const spansSchema = z.array(
  z.object({
    feature_area: z.string(),
    client_id: z.string().nullish(),
    started_at: z.string().refine((at) => !Number.isNaN(Date.parse(at))),
    duration_seconds: z.number().positive(),
  }),
);
export type Spans = z.infer<typeof spansSchema>;

const DOCUMENT = 'staff-time';

export const spansOf = (documents: Documents, userId: string): Spans =>
  spansSchema.parse(documents.read(DOCUMENT, userId).spans ?? []);

export function bookSpans(documents: Documents, userId: string, spans: Spans): void {
  // The document is replaced as a whole, so the earlier spans must be read and put in front of the
  // new ones.
  documents.replace(DOCUMENT, userId, { spans: [...spansOf(documents, userId), ...spans] });
}
