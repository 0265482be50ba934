import { isText } from '@shared/core/guards';
import { Collection, type Entry } from '../company/collection';
import type { Documents } from '../company/documents';

/** Both are owned by the company. */
export const intakeState = (documents: Documents) => ({
  links: new Collection(documents, 'intake-links'),
  submissions: new Collection(documents, 'intake-submissions'),
});

export const linkAddress = (id: string): string => `https://forms.coaching.example/a/${id}`;

export const trainersOf = (link: Entry | undefined): string[] =>
  Array.isArray(link?.assign_trainer_ids) ? link.assign_trainer_ids.filter(isText) : [];
