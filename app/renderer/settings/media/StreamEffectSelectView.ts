/*
 * Supplies the two mappings the picture list leaves open: from an effect record to its tile, and
 * from a new upload's id to the record that joins the list.
 */
import { View } from '../../components/view';
import { type EffectRecord, EffectType } from '../../records/settings';
import { PictureListView, type PictureTile } from '../pictures/PictureListView';

const BLURRED = 'assets/images/blur-background.png';

/** What the camera shows behind the person. */
@View({ tagName: 'ul', className: 'background-list' })
export class StreamEffectSelectView extends PictureListView<EffectRecord> {
  protected describe({ type, background, uploaded: isUploaded }: EffectRecord): PictureTile {
    // Blur takes the shipped picture whatever `background` holds; other types show their own.
    return { name: type, isUploaded, picture: type === EffectType.Bokeh ? BLURRED : background };
  }

  protected itemOfUpload(background: string): EffectRecord {
    return { type: EffectType.ChromaKey, background, uploaded: true };
  }
}
