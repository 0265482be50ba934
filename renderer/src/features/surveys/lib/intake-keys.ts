import { type Id, key } from '@/lib/query/keys/key';

/** Every key but the root names the company, so that none shows another's intake. */
export const intakeKeys = {
  root: () => key('intake'),
  company: (companyId: Id) => key('intake', companyId),
  settings: (companyId: Id) => key('intake', companyId, 'settings'),
};
