/*
 * Holds the texts for attachments in a chat, for the media previews, the audio player and the
 * kinds of documents. Each entry is a pair with the English text first and the German one second,
 * so swapping them would swap the languages. Components reach an entry by its path, for example
 * chat.media.imageUnavailable, and a renamed key has to be changed there too.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * With satisfies the pairs are checked against Words, while the type of this constant still knows
 * each key by name.
 */
export const words = {
  chat: {
    mediaPreview: {
      image: ['Photo', 'Foto'],
      video: ['Video', 'Video'],
      audio: ['Voice message', 'Sprachnachricht'],
      document: ['File', 'Datei'],
    },
    media: {
      processing: ['Processing …', 'Wird verarbeitet …'],
      retry: ['Try again', 'Erneut versuchen'],
      openLink: ['Open in browser', 'Im Browser öffnen'],
      imageUnavailable: ['Photo not available', 'Foto nicht verfügbar'],
      videoUnavailable: ['Video not available', 'Video nicht verfügbar'],
      audioUnavailable: ['Voice message not available', 'Sprachnachricht nicht verfügbar'],
      attachmentAlt: ['Attached photo', 'Angehängtes Foto'],
      fullSizeAlt: ['Photo in full size', 'Foto in voller Größe'],
      saveDialogTitle: ['Save attachment', 'Anhang speichern'],
    },
    player: {
      play: ['Play', 'Abspielen'],
      pause: ['Pause', 'Pause'],
      seek: ['Position', 'Position'],
      speed: ['Playback speed', 'Wiedergabegeschwindigkeit'],
    },
    docType: {
      pdf: ['PDF document', 'PDF-Dokument'],
      word: ['Word document', 'Word-Dokument'],
      excel: ['Excel spreadsheet', 'Excel-Tabelle'],
      powerpoint: ['PowerPoint presentation', 'PowerPoint-Präsentation'],
      text: ['Text file', 'Textdatei'],
      csv: ['CSV file', 'CSV-Datei'],
      zip: ['ZIP archive', 'ZIP-Archiv'],
      attachment: ['Attachment', 'Anhang'],
    },
    actions: {
      saveAs: ['Save as …', 'Speichern unter …'],
    },
  },
} satisfies Words;
