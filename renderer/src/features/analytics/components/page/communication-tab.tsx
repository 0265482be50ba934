/*
 * Lays out the communication figures of a client in three cards: notes, messages and
 * responsiveness. Counts are shown as they come, while the response figures are prepared by a
 * shared helper.
 */
import type { CommunicationAnalytics } from '@shared/analytics/client-analytics';
import { useTranslation } from 'react-i18next';
import { Card, Mini } from '@/components/ui/card';
import { formatNumber, NO_VALUE } from '@/lib/format';
import { responseFigures } from '../../lib/figures';
import { Tiles } from '../parts';

/**
 * The limit itself is still fine: 14 days give no warning, 15 do.
 */
const LONG_NOTE_GAP_DAYS = 14;

export function CommunicationTab({ communication }: { communication: CommunicationAnalytics }) {
  const { t } = useTranslation(undefined, { keyPrefix: 'analytics.clientPage' });
  const { notes, messages } = communication;
  // One call feeds two cards: the average time goes to the messages, the values for client and
  // trainer to responsiveness.
  const responses = responseFigures(communication);
  // Without a last note the day count is missing, so the tile shows NO_VALUE. For the warning the
  // gap then counts as 0, so a client without notes is not flagged.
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
          <Mini label={t('comm.last7d')} value={messages.avgMessagesPerWeek} />
          <Mini label={t('comm.avgResponse')} value={responses.time} />
        </Tiles>
      </Card>
      <Card title={t('comm.responsiveness')} icon="user">
        <Tiles>
          <Mini label={t('comm.client')} value={responses.client} />
          <Mini label={t('comm.trainer')} value={responses.trainer} />
        </Tiles>
      </Card>
    </>
  );
}
