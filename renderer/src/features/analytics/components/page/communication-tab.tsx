import type { CommunicationAnalytics } from '@shared/analytics/client-analytics';
import { useTranslation } from 'react-i18next';
import { Card, Mini } from '@/components/ui/card';
import { formatNumber, formatPercent, NO_VALUE } from '@/lib/format';
import { Tiles } from '../parts';

const LONG_NOTE_GAP_DAYS = 14;

export function CommunicationTab({ communication }: { communication: CommunicationAnalytics }) {
  const { t } = useTranslation(undefined, { keyPrefix: 'analytics.clientPage' });
  const { notes, messages, engagement } = communication;
  const ifWritten = (figure: string) => (messages.total > 0 ? figure : NO_VALUE);
  return (
    <>
      <Card title={t('comm.notes')} icon="edit">
        <Tiles>
          <Mini label={t('comm.totalNotes')} value={notes.total} />
          <Mini label={t('comm.last30d')} value={notes.last30Days} />
          <Mini label={t('comm.avgPerMonth')} value={formatNumber(notes.avgNotesPerMonth, 1)} />
          <Mini
            label={t('comm.daysSince')}
            value={notes.daysSinceLastNote ?? NO_VALUE}
            warn={(notes.daysSinceLastNote ?? 0) > LONG_NOTE_GAP_DAYS}
          />
        </Tiles>
      </Card>
      <Card title={t('comm.messages')} icon="message">
        <Tiles>
          <Mini label={t('comm.totalMessages')} value={messages.total} />
          <Mini label={t('comm.last30d')} value={messages.last30Days} />
          <Mini label={t('avgPerWeek')} value={formatNumber(messages.avgMessagesPerWeek, 1)} />
          <Mini
            label={t('comm.avgResponse')}
            value={ifWritten(`${formatNumber(messages.avgResponseTime, 1)} h`)}
          />
        </Tiles>
      </Card>
      <Card title={t('comm.responsiveness')} icon="user">
        <Tiles>
          <Mini
            label={t('comm.client')}
            value={ifWritten(formatPercent(engagement.clientResponsiveness))}
          />
          <Mini
            label={t('comm.trainer')}
            value={ifWritten(formatPercent(engagement.trainerResponseRate))}
          />
        </Tiles>
      </Card>
    </>
  );
}
