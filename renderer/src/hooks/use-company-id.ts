/*
 * Selects the company id alone, so other changes in the auth store cause no render.
 */
import { useAuthStore } from '@/stores/auth-store';

export const useCompanyId = (): string | undefined => useAuthStore((state) => state.companyId);
