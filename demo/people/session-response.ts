import { json } from '../http/reply';
import type { Account } from './accounts';
import type { Sessions } from './sessions';

/** The response of every route that signs a person in. */
export const sessionResponse = (sessions: Sessions, account: Account) => {
  const { userId: id, email, roles } = account;
  return json({ ...sessions.start(account), user: { id, email, roles } });
};
