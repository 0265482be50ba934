/*
 * Supplies the texts of the review player as a nested object whose path is the translation key, so
 * t('clients.sessionDetail.review.add.comment') reads the entry at that path. Each entry is a
 * pair, English first and German second. The components build some of these keys at run time from
 * a mark's type, a draft's state or what the player reports, so a search for the full key does not
 * find every use. The satisfies check holds the object to the shape of Words while keeping its
 * own, narrower type.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * Both texts of a pair need the same placeholders, since {{codec}}, {{percent}}, {{date}},
 * {{reason}} and {{count}} are filled in by name. The endings _one and _other are plural forms of
 * i18next: the key legacy with a count of 1 takes the first, with a count of 3 the second. The
 * keys voiceover and visualCue, and those under add, repeat the type values of the marks, so
 * renaming a type means renaming them here too. The shortcuts in brackets, such as (F), are plain
 * text and do not follow a change of the key bindings.
 */
export const words = {
  clients: {
    sessionDetail: {
      review: {
        voiceover: ['Voice-over', 'Sprachnotiz'],
        visualCue: ['Visual cue', 'Markierung'],
        add: {
          comment: ['Add comment', 'Kommentieren'],
          visualCue: ['Place cue', 'Stelle markieren'],
        },
        commentPlaceholder: ['Comment on this moment', 'Kommentar zu diesem Moment'],
        placeCueHint: [
          'Click the spot in the picture, or press Shift and an arrow key',
          'Klicke auf die Stelle im Bild, oder drücke Umschalt und eine Pfeiltaste',
        ],
        cuePlacedHint: [
          'Cue placed. Click again to move it.',
          'Markierung gesetzt. Klicke erneut, um sie zu verschieben.',
        ],
        noMarks: ['No marks on this clip yet', 'Noch keine Anmerkungen zu diesem Clip'],
        unavailable: [
          'You can’t add marks to this clip',
          'Zu diesem Clip kannst du nichts anmerken',
        ],
        waiting: ['Waiting', 'Wartet'],
        saveFailed: [
          'The change could not be stored on this computer.',
          'Die Änderung konnte auf diesem Computer nicht gespeichert werden.',
        ],
        sendFailed: [
          'The server can’t be reached. Your changes are kept here and sent once it is back.',
          'Der Server ist nicht erreichbar. Deine Änderungen bleiben hier und werden gesendet, sobald er es wieder ist.',
        ],
        syncFailed: [
          'The marks could not be refreshed.',
          'Die Anmerkungen konnten nicht aktualisiert werden.',
        ],
        legacy_one: [
          '{{count}} older note is only on this computer.',
          '{{count}} ältere Notiz liegt nur auf diesem Computer.',
        ],
        legacy_other: [
          '{{count}} older notes are only on this computer.',
          '{{count}} ältere Notizen liegen nur auf diesem Computer.',
        ],
        importLegacy: ['Share with the client', 'Mit dem Klienten teilen'],
        dismissLegacy: ['Hide', 'Ausblenden'],
        rejected: {
          changed: ['Not saved: it was changed elsewhere', 'Nicht gespeichert: anderswo geändert'],
          forbidden: [
            'Not saved: you aren’t allowed to change it',
            'Nicht gespeichert: dir fehlt die Berechtigung',
          ],
          other: ['Not saved: the server refused it', 'Nicht gespeichert: vom Server abgelehnt'],
        },
        refusedOfClip: [
          'Comment on a video · {{date}}. {{reason}}.',
          'Kommentar zu einem Video · {{date}}. {{reason}}.',
        ],
        resend: ['Send again', 'Erneut senden'],
        discard: ['Discard', 'Verwerfen'],
        timeline: ['timeline', 'Zeitleiste'],
        play: ['Play (Space)', 'Abspielen (Leertaste)'],
        pause: ['Pause (Space)', 'Anhalten (Leertaste)'],
        frameBack: ['Previous frame (←)', 'Vorheriges Bild (←)'],
        frameForward: ['Next frame (→)', 'Nächstes Bild (→)'],
        fullscreen: ['Full screen (F)', 'Vollbild (F)'],
        mute: ['Mute (M)', 'Ton aus (M)'],
        unmute: ['Unmute (M)', 'Ton an (M)'],
        volume: ['Volume', 'Lautstärke'],
        volumePercent: ['Volume {{percent}}%', 'Lautstärke {{percent}} %'],
        processing: ['The clip is still being processed.', 'Der Clip wird noch verarbeitet.'],
        playbackFailed: [
          'The clip could not be played.',
          'Der Clip konnte nicht abgespielt werden.',
        ],
        codecUnsupported: [
          'This computer can’t play {{codec}} video.',
          'Dieser Computer kann {{codec}}-Videos nicht abspielen.',
        ],
        codecUnknownFailure: [
          'This {{codec}} clip shows no picture.',
          'Dieser {{codec}}-Clip zeigt kein Bild.',
        ],
        decodeFailed: ['This clip shows no picture.', 'Dieser Clip zeigt kein Bild.'],
        codecHint: [
          'Ask the client to record in the most compatible format.',
          'Bitte den Klienten, im kompatibelsten Format aufzunehmen.',
        ],
      },
    },
  },
} satisfies Words;
