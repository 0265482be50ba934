/*
 * Lets the trainer choose, order and remove the metric tiles in a dialog behind a small button.
 * The list belongs to the parent: each action builds a new array and hands it to onChange at once,
 * and the rows follow when the new keys come back. Only whether the dialog is open is kept here,
 * so closing it neither saves nor discards anything.
 */
import { arrayMove } from '@dnd-kit/sortable';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, Dialog } from '@/components/ui';
import { GlyphButton } from '@/components/ui/glyph-button';
import { MetricKeyCombobox } from '@/components/ui/metric-key-combobox';
import { MoveButton } from '@/components/ui/move-button';
import { RemoveButton } from '@/components/ui/remove-button';
import { useMetricFormat } from '@/features/metrics/hooks/use-metric-format';
import { MAX_TRAINER_METRICS } from '../../lib/trainer-dashboard-store';
import { Note } from '../figures';

interface TileEditorProps {
  /**
   * In display order. Each key also identifies its row for React, so it must occur only once.
   */
  keys: readonly string[];
  onChange: (keys: readonly string[]) => void;
}

export function TileEditor({ keys, onChange }: TileEditorProps) {
  const { t } = useTranslation();
  const { name: nameOf } = useMetricFormat();
  const [isOpen, setOpen] = useState(false);
  const close = () => setOpen(false);
  const title = t('clients.trainerMetrics.configure');
  // Props for one move button. The neighbour in the direction of the step must exist: at index 0 a
  // step of -1 looks up keys[-1], which is undefined, so the move isn't possible.
  const move = (index: number, step: 1 | -1) => ({
    isPossible: keys[index + step] !== undefined,
    // The copy is needed because the keys are readonly. For a, b, c, index 2 and step -1 give a,
    // c, b.
    onMove: () => onChange(arrayMove([...keys], index, index + step)),
  });
  // The combobox always has the value null, so it serves only to add: a choice is appended at the
  // end. It is disabled once the limit is reached, and a removal enables it again when the list
  // drops below it.
  return (
    <>
      <GlyphButton icon="sliders" label={title} onClick={() => setOpen(true)} />
      <Dialog
        open={isOpen}
        onClose={close}
        title={title}
        footer={
          <Button type="button" variant="secondary" onClick={close}>
            {t('common.close')}
          </Button>
        }
      >
        <Note>{t('clients.trainerMetrics.hint', { max: MAX_TRAINER_METRICS })}</Note>
        <ul className="my-3">
          {keys.map((key, index) => (
            <li key={key} className="flex h-8 items-center gap-1">
              <span className="flex-1 truncate">{nameOf(key)}</span>
              <MoveButton direction="up" label={t('common.moveUp')} {...move(index, -1)} />
              <MoveButton
                direction="down"
                label={t('clients.trainerMetrics.down')}
                {...move(index, 1)}
              />
              <RemoveButton
                icon="trash"
                label={t('common.remove')}
                onClick={() => onChange(keys.toSpliced(index, 1))}
              />
            </li>
          ))}
        </ul>
        <MetricKeyCombobox
          answers
          value={null}
          aria-label={t('clients.trainerMetrics.add')}
          placeholder={t('clients.trainerMetrics.add')}
          disabled={keys.length >= MAX_TRAINER_METRICS}
          onChange={(key) => onChange([...keys, key])}
        />
      </Dialog>
    </>
  );
}
