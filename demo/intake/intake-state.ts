/*
 * Opens the two intake collections and derives what the other intake modules need from a link.
 * limitsOf is worked out anew on each call from the link, its survey and the stored submissions.
 * Its count ignores status, so rejected and adopted submissions still use up max_submissions.
 */
import { isText, textOrNull } from '@shared/core/guards';
import { finiteOrNull } from '@shared/core/numbers';
import { Collection, type Entry } from '../company/collection';
import type { Documents } from '../company/documents';
import type { ServerParts } from '../route-family';

/** Both are owned by the company. */
export const intakeState = (documents: Documents) => ({
  links: new Collection(documents, 'intake-links'),
  submissions: new Collection(documents, 'intake-submissions'),
});

export const linkAddress = (id: string): string => `https://forms.coaching.example/a/${id}`;

/** What decides whether a link's page is served. */
export const limitsOf = ({ database, documents }: ServerParts, company: string, link: Entry) => ({
  is_active: link.is_active === true,
  survey_published: database.live('surveys', link.survey_id)?.is_active === true,
  expires_at: textOrNull(link.expires_at),
  max_submissions: finiteOrNull(link.max_submissions),
  submission_count: intakeState(documents)
    .submissions.all(company)
    .filter(({ link_id }) => link_id === link.id).length,
});

/**
 * A missing link or a value that isn't a list gives an empty list, and entries that aren't text
 * are dropped.
 */
export const trainersOf = (link: Entry | undefined): string[] =>
  Array.isArray(link?.assign_trainer_ids) ? link.assign_trainer_ids.filter(isText) : [];
