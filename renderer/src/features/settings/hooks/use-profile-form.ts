/*
 * Runs the profile's text form: it keeps the user's edits, judges them, and sends them on submit
 * or when the window closes. A field shows its edit if it has one, and otherwise the stored value.
 * After a successful save the sent edits are removed, so those fields follow the stored profile
 * again.
 */
import type { Person } from '@shared/people/person';
import { type FormEvent, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { toast } from 'sonner';
import { useAction } from '@/hooks/use-action';
import { useWindowCloseSave } from '@/hooks/use-window-close-save';
import { wordedFailure } from '@/lib/friendly-error';
import { focusRefused } from '@/lib/input/focus-refused';
import { saveOwnProfile } from '../lib/own-profile';
import { type ProfileField, profileFormOf, profileProblem } from '../lib/profile-form';

type Edits = Readonly<Record<string, string>>;

/** Only the edits are state, so a change from the server reaches every untouched field. */
export function useProfileForm(profile: Person) {
  const { t } = useTranslation();
  const stored = profileFormOf(profile);
  const [edits, setEdits] = useState<Edits>({});
  const edited = Object.entries(edits);
  const isDirty = edited.length > 0;
  const hasProblems = edited.some(([field, value]) => profileProblem(field, value));

  // `edits` is what was typed when the save began. If "Ann" was sent and the field says "Anna" by
  // the time the answer comes, the two differ and "Anna" stays as an edit.
  async function save(): Promise<void> {
    // Submitting checks this beforehand, but closing the window calls `save` directly and must
    // fail here instead of sending a bad value.
    if (hasProblems) throw new Error(t('settings.profile.fixErrors'));
    // Only the edits: another device may have changed the other fields a moment ago.
    await saveOwnProfile(Object.fromEntries(edited.map(([field, value]) => [field, value.trim()])));
    // What was typed during the request is still to be saved.
    setEdits((now) =>
      Object.fromEntries(Object.entries(now).filter(([field, value]) => value !== edits[field])),
    );
    toast.success(t('settings.profile.profileUpdated'));
  }

  useWindowCloseSave(() => isDirty, save, {
    getDraft: () => Object.values(edits).join('\n'),
    discard() {
      setEdits({});
      return true;
    },
  });
  // Only a submit passes through here; a save on closing the window bypasses this toast.
  const saving = useAction((error) =>
    toast.error(wordedFailure(t('settings.profile.profileUpdateFailed'), error).message),
  );

  return {
    isDirty,
    isSaving: saving.isBusy,
    /** Spread onto an `Input` or `Textarea`. */
    field(name: ProfileField) {
      // An emptied field is an edit with empty text, so undefined is what marks an untouched one.
      // Untouched fields aren't judged, even if the stored value would break a rule.
      const edit = edits[name];
      const problem = edit === undefined ? null : profileProblem(name, edit);
      return {
        value: edit ?? stored[name],
        error: problem ? t(problem) : undefined,
        // Typing the stored value again removes the edit: "Ann" to "Anna" and back leaves the form
        // unchanged, with nothing to save.
        onChange: ({ target: { value } }: { target: { value: string } }) =>
          setEdits(({ [name]: _, ...others }) =>
            value === stored[name] ? others : { ...others, [name]: value },
          ),
      };
    },
    onSubmit(event: FormEvent<HTMLFormElement>): void {
      // Without this the browser would submit the form itself and load a page.
      event.preventDefault();
      if (hasProblems) {
        toast.error(t('settings.profile.fixErrors'));
        focusRefused(event.currentTarget);
      } else void saving.run(save);
    },
  };
}
