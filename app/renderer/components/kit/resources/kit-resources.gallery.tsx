import logo from '../../../../../assets/images/icon.png?no-inline';
import type { GalleryPage } from '../../../../ui/GalleryPage';
import { Box, Row, samplePicture } from '../samples';
import { recordClip } from '../samples/recordClip';
import { AvatarContainer, PublicResourceImg, useFormatFileSize, VideoPlayer } from '.';

const FileSize = ({ sizeBytes }: { sizeBytes: number }) => <span>{useFormatFileSize(sizeBytes)}</span>;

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
