import { View } from '../../components/view';
import { BackgroundType, CHAT_PATTERN, type ThemeBackground } from '../../records/settings';
import { PictureListView, type PictureTile } from '../pictures/PictureListView';
import './BackgroundListView.css';

/** What the chats have behind their messages. */
@View({ tagName: 'ul', className: 'settings-list__background-list background-list' })
export class BackgroundListView extends PictureListView<ThemeBackground> {
  protected describe({ type, background }: ThemeBackground): PictureTile {
    if (background === CHAT_PATTERN) return { name: 'pattern', picture: background };
    const name = type === BackgroundType.None ? 'noop' : 'chromakey';
    return { name, picture: background, isUploaded: type === BackgroundType.Loaded };
  }

  protected itemOfUpload(background: string): ThemeBackground {
    return { type: BackgroundType.Loaded, background };
  }
}
