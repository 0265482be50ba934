import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Badge, Button } from '@/components/ui';
import { useAuthStore } from '@/stores/auth-store';
import { CardPage } from '../components/card-page';
import { GeneratorDialog } from '../components/generator-dialog';
import { GeneratorRuns } from '../components/generator-runs';
import { useCompanyRows } from '../hooks/use-company-rows';
import { useRowWrites } from '../hooks/use-row-writes';
import { type Generator, isOwnPersonalRecurringTask } from '../lib/generator-form';

export function TaskGeneratorsPage() {
  const { t } = useTranslation();
  const { userId, companyId, role } = useAuthStore();
  const [search, setSearch] = useState('');
  const [edited, setEdited] = useState<Generator | null>();
  const [inspected, setInspected] = useState<Generator>();
  const personal = role === 'trainer';
  const body = (row: Generator) => (
    <>
      <Badge variant={row.is_active ? 'success' : 'default'}>
        {t(row.is_active ? 'taskGenerators.active' : 'taskGenerators.paused')}
      </Badge>
      <Badge>
        {t(
          `taskGenerators.options.${row.schedule_type === 'triggered' ? 'triggered' : 'recurring'}`,
        )}
      </Badge>
      {t('taskGenerators.generated', { total: row.total_tasks_generated ?? 0 })}
      <Button size="sm" variant="secondary" className="ml-auto" onClick={() => setInspected(row)}>
        {t('taskGenerators.runs')}
      </Button>
    </>
  );
  return (
    <CardPage<Generator>
      title={t('tasks.sidebar.generators')}
      table="task_generators"
      createLabel={t('taskGenerators.create')}
      search={search}
      onSearch={setSearch}
      read={useCompanyRows('taskGenerators', 'name')}
      nameOf={({ name }) => name ?? ''}
      isLocked={(row) => personal && !isOwnPersonalRecurringTask(row, userId, companyId)}
      renderBody={body}
      onEdit={setEdited}
      onDelete={useRowWrites('taskGenerators').remove}
    >
      {edited !== undefined && (
        <GeneratorDialog row={edited} personal={personal} onClose={() => setEdited(undefined)} />
      )}
      {inspected && <GeneratorRuns generator={inspected} onClose={() => setInspected(undefined)} />}
    </CardPage>
  );
}
