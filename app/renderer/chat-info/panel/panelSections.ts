/*
 * Gathers four section views in one table, whose types state what each constructor takes and what
 * a section must offer. A caller can pick a view by its key, create it with those options and then
 * rely on el, render and remove alone.
 */
import { InfoPanelExtNumberView, InfoPanelLinkView } from '../../groups';
import { SharedMediaCountersView } from '../../media';

import { InfoPanelSettingsView } from '../actions/InfoPanelSettingsView';
import type { ShowDetails } from '../details/InfoPanelDetailsView';
import type { PanelChat } from '../PanelChat';

export interface Section {
  el: Element;
  render(): unknown;
  remove(): unknown;
}

interface OpensDetails {
  showDetailsWrapper: ShowDetails;
  isUserProfile: boolean;
}

/** The sections that other features fill. Where one is absent, its holder stays empty. */
interface PanelSections {
  SharedMediaCountersView?: new (options: OpensDetails & { roomID: string | null; chatModel: PanelChat }) => Section;
  InfoPanelLinkView?: new (options: { model: PanelChat; getRequestsCount(): unknown }) => Section;
  InfoPanelExtNumberView?: new (options: { model: PanelChat }) => Section;
  /**
   * The count is optional in this type, so a caller has to allow for a section without it.
   */
  InfoPanelSettingsView?: new (
    options: OpensDetails & { model: PanelChat },
  ) => Section & { getRequestsCount?(): unknown };
}

export const panelSections: PanelSections = {
  InfoPanelSettingsView,
  SharedMediaCountersView,
  InfoPanelLinkView,
  InfoPanelExtNumberView,
};
