import logo from '../../../../../assets/images/icon.png?no-inline';
import type { GalleryPage } from '../../../../ui/GalleryPage';
import { Box, Row, samplePicture } from '../samples';
import { AvatarContainer, PublicResourceImg, useFormatFileSize, VideoPlayer } from '.';

const FileSize = ({ sizeBytes }: { sizeBytes: number }) => <span>{useFormatFileSize(sizeBytes)}</span>;

/** Records a blank canvas until there is something to play. */
async function recordClip(): Promise<string> {
  const canvas = document.createElement('canvas');
  const recorder = new MediaRecorder(canvas.captureStream(), { mimeType: 'video/webm' });
  const chunks: Blob[] = [];
  recorder.ondataavailable = ({ data }) => data.size > 0 && chunks.push(data);
  recorder.start(100);
  while (chunks.length < 3) {
    canvas.getContext('2d')?.fillRect(0, 0, canvas.width, canvas.height);
    await new Promise(requestAnimationFrame);
  }
  recorder.stop();
  return URL.createObjectURL(new Blob(chunks));
}

export default {
  states: {
    'A fetched picture, an avatar that failed, file sizes': () => (
      <Row>
        <Box width={64} height={64}>
          <PublicResourceImg src={new URL(logo, location.href).href} />
        </Box>
        <AvatarContainer src="missing" />
        {[0, 1536, 7_340_032].map((size) => (
          <FileSize key={size} sizeBytes={size} />
        ))}
      </Row>
    ),
    Video: async () => (
      <Box width={560} height={315}>
        <VideoPlayer src={await recordClip()} type="video/webm" poster={samplePicture(5)} />
      </Box>
    ),
  },
} satisfies GalleryPage;
