/*
 * Lets the user search the activities of a catalogue, listed by family, and hands the key of the
 * chosen one to the caller. Each keystroke filters the groups anew in the language of the
 * interface, and a best match is derived from what is left. That match is drawn as the primary
 * button and is what Enter picks, while a click can pick any other. The dialog is open as long as
 * it is mounted, so the caller has to take it away.
 */
import { activityFamilyGroups, catalogLanguage } from '@shared/training/activity-catalogue';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, Dialog, SearchInput } from '@/components/ui';
import { enumLabel } from '@/lib/enum-label';

interface ActivityPickerDialogProps {
  onSelect: (activityType: string) => void;
  onCancel: () => void;
}

export function ActivityPickerDialog({ onSelect, onCancel }: ActivityPickerDialogProps) {
  const { t, i18n } = useTranslation();
  const [search, setSearch] = useState('');
  const language = catalogLanguage(i18n.language);
  const groups = activityFamilyGroups(language, search);
  const found = groups.flatMap(({ types }) => types);
  const typed = search.trim().toLowerCase();
  // A name that begins with the typed text wins over an earlier hit, else the first hit stands.
  // With nothing typed there is no best, so Enter in the empty field chooses nothing.
  const best = typed
    ? (found.find((type) => type[language].toLowerCase().startsWith(typed)) ?? found[0])
    : undefined;
  return (
    <Dialog open size="wide" title={t('workouts.editor.chooseActivity')} onClose={onCancel}>
      <SearchInput
        autoFocus
        value={search}
        onChange={setSearch}
        onEnter={() => best && onSelect(best.key)}
      />
      <div className="-mx-1 mt-3 h-100 overflow-y-auto p-1">
        {groups.map(({ family, types }) => (
          <section key={family} className="flex gap-3 py-1.5">
            <h3 className="w-36 shrink-0 text-2xs text-foreground-subtle leading-7">
              {enumLabel(t, 'activityFamily', family)}
            </h3>
            <div className="flex flex-wrap gap-1">
              {types.map((type) => (
                <Button
                  key={type.key}
                  variant={type === best ? 'primary' : 'secondary'}
                  size="sm"
                  onClick={() => onSelect(type.key)}
                >
                  {type[language]}
                </Button>
              ))}
            </div>
          </section>
        ))}
        {groups.length === 0 && <p className="text-foreground-muted">{t('common.nothingFound')}</p>}
      </div>
    </Dialog>
  );
}
