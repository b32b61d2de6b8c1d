import type { Hits } from '../../hits';
import { ControlModel, controlText } from '../../view';

interface SearchAttributes {
  onSearch?(text: string): unknown;
  onCancel?(): unknown;
  /** Of the list that is searched, where its hits can be picked by keys. */
  hits?: Hits;
  className?: string;
  placeholder?: string;
}

export class SearchInputModel extends ControlModel<SearchAttributes> {
  handeSearch(text: string): void {
    this.get('onSearch')?.(text);
  }

  cancelSearch(): void {
    this.get('onCancel')?.();
  }

  toJSON(): { placeholder: string; className?: string } {
    return { placeholder: this.get('placeholder') ?? controlText('search'), className: this.get('className') };
  }
}
