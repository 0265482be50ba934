/*
 * Builds the cache keys of a company's intake, nested so that company(id) covers links,
 * submissions, unread count, QR codes and settings at once.
 */
import type { IntakeStatusFilter } from '@shared/surveys/intake';
import { type Id, key } from './key';

/** Every key but the root names the company, so that none shows another's intake. */
export const intakeKeys = {
  root: () => key('intake'),
  company: (companyId: Id) => key('intake', companyId),
  linksRoot: (companyId: Id) => key('intake', companyId, 'links'),
  // Without a survey the key says '__all__', so the unfiltered list has an entry of its own, still
  // below linksRoot.
  links: (companyId: Id, surveyId?: string) =>
    key('intake', companyId, 'links', surveyId ?? '__all__'),
  submissions: (companyId: Id, filter: IntakeStatusFilter) =>
    key('intake', companyId, 'submissions', filter),
  submission: (companyId: Id, id: string) => key('intake', companyId, 'submission', id),
  unreadCount: (companyId: Id) => key('intake', companyId, 'unreadCount'),
  qr: (companyId: Id, linkId: string, size: number) => key('intake', companyId, 'qr', linkId, size),
  settings: (companyId: Id) => key('intake', companyId, 'settings'),
};
