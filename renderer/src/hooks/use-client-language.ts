import { catalogLanguage } from '@shared/training/activity-catalogue';
import { useTranslation } from 'react-i18next';
import { useEntityDetail } from './use-entity';

/** For names that are stored in plans: the client reads them on the phone. */
export function useClientLanguage(clientId: string) {
  const { i18n } = useTranslation();
  const client = useEntityDetail('profiles', clientId).data;
  return catalogLanguage(client?.language ?? i18n.language);
}
