/*
 * Draws the cards for files, documents and sounds, each built from the same document layout of
 * icon, title and facts. A file offers a download link where the chat allows it, a document is
 * opened through openNerloDocument, and a sound is played through the shared SoundPlayerStore.
 * Since that store is shared by the cards, each audio card asks it whether the current sound is
 * its own.
 */
import { LINK_TARGETS, Link } from '../../../components/kit/basics';
import { FileTypeIcon, useFormatFileSize } from '../../../components/kit/resources';
import { NerloFileTypeIcon, openNerloDocument } from '../../../documents';
import { SoundPlayer, SoundPlayerStore } from '../../../media';
import type { LocalUserMessage } from '../../../records/messages';
import { MessageTemplateDocument as Document } from '../frames/MessageTemplateDocument';
import { messageTexts } from '../messageTexts';
import styles from './fragments.module.css';
import { useCanDownload } from './useCanDownload';

export function MessageFragmentFile({ file }: Pick<LocalUserMessage<'FILE'>, 'file'>) {
  const { t } = messageTexts();
  // useFormatFileSize and useCanDownload are hooks called inside the markup. They run at each
  // render and must not be moved behind a condition.
  return (
    <Document>
      <FileTypeIcon className={styles.sheet} mimeType={file.mimeType} fileName={file.name} />
      <Document.Content>
        <Document.Title text={file.name} />
        <div className="media-list__facts">
          <span>{useFormatFileSize(file.fileSize)}</span>
          {useCanDownload() && (
            <Link
              className="dialog-file-info__download"
              href={file.downloadUrl}
              download={file.name}
              target={LINK_TARGETS.BLANK}
              draggable={false}
            >
              {t('download')}
            </Link>
          )}
        </div>
      </Document.Content>
    </Document>
  );
}

/**
 * There is no download link here, so the rule of useCanDownload plays no part in this card.
 */
export function MessageFragmentNerloDocument({
  nerloDocument,
}: Pick<LocalUserMessage<'NERLODOCUMENT'>, 'nerloDocument'>) {
  const { t } = messageTexts();
  return (
    <Document>
      <NerloFileTypeIcon className={styles.sheet} mimeType={nerloDocument.mimeType} />
      <Document.Content>
        <Document.Title text={nerloDocument.name} />
        <Link className="message-document__open" onClick={() => openNerloDocument(nerloDocument)}>
          {t('open')}
        </Link>
      </Document.Content>
    </Document>
  );
}

export function MessageFragmentAudio({
  audio: { soundSource, totalSeconds },
}: Pick<LocalUserMessage<'AUDIO'>, 'audio'>) {
  // The selector returns a boolean, so the card redraws when its own answer flips and not at each
  // change in the store.
  const isActive = SoundPlayerStore((player) => player.isSameSound(soundSource));
  // Tied to isActive, because the store's isPlaying is true whichever sound is running. With sound
  // A playing, card A gets true and card B false.
  const isPlaying = SoundPlayerStore((player) => isActive && player.isPlaying);
  // The play handler reads the store with getState at the click, which needs no subscription.
  return (
    <div dir="ltr">
      <SoundPlayer className={styles.audio}>
        <SoundPlayer.Button
          className={styles.audioButton}
          isPlaying={isPlaying}
          onPlay={() => SoundPlayerStore.getState().play(soundSource)}
        />
        <Document.Content>
          <SoundPlayer.Name name={soundSource.soundName} />
          <div className="media-list__facts">
            <SoundPlayer.Timer isActive={isActive} isPlaying={isPlaying} totalSeconds={totalSeconds} />
            <SoundPlayer.Track isActive={isActive} />
          </div>
        </Document.Content>
      </SoundPlayer>
    </div>
  );
}
