import { beforeEach } from 'vitest';
import { openAccountStorage } from '@/stores/account-storage';
import { stubBridge } from './page-bridge';
import { ACCOUNT } from './signed-in';

/** Opens the account's storage before each test. The result acts as another window that writes. */
export function otherWindowWriting(name: string): (value: string | null) => void {
  let hear: (value: string | null) => void;
  beforeEach(() => {
    stubBridge({
      onPageItemChanged: (listener: (item: object) => void) => {
        hear = (value) => listener({ account: ACCOUNT.userId, name, value });
        return () => {};
      },
    });
    openAccountStorage(ACCOUNT.userId, {});
  });
  return (value) => hear(value);
}
