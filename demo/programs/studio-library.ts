import type { StudioTemplateRecord } from '@shared/programs/studio-protocol';
import type { StudioSource } from '@shared/programs/studio-source';
import type { Documents } from '../company/documents';
import { Shelf } from './program-state';

export interface StoredTemplate extends StudioTemplateRecord {
  /** What is assigned to clients, while the template itself may be edited on. */
  readonly published_source: StudioSource | null;
}

/** `owner` is a company, or a user for a personal library. */
export const studioLibrary = (documents: Documents, owner: string) =>
  new Shelf<StoredTemplate>(documents, 'program-templates', owner);
