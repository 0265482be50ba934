/*
 * Builds the failure for an account that the desktop app turns away. It does not decide whether to
 * reject: any list of roles gets one of two codes.
 */
import type { IpcFailure } from '@shared/core/ipc-response';

const PLATFORM_OPERATOR_ROLES = ['quorvandel_admin', 'quorvandel_support'];

/** The pages choose their message by the code; the English one is for logs. */
export function desktopLoginRejection(
  roles: readonly string[],
): IpcFailure & { readonly error: string; readonly code: string; readonly status: number } {
  // `every` is true for an empty list, hence the length check. An operator role together with any
  // other role gives `DESKTOP_STAFF_ONLY`.
  const operator =
    roles.length > 0 && roles.every((role) => PLATFORM_OPERATOR_ROLES.includes(role));
  return operator
    ? {
        success: false,
        error: 'This account belongs to the administration app.',
        code: 'DESKTOP_ADMIN_APP_ONLY',
        status: 403,
      }
    : {
        success: false,
        error: 'This account has no staff role for the desktop application.',
        code: 'DESKTOP_STAFF_ONLY',
        status: 403,
      };
}
