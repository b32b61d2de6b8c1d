import type { Conference, ConferenceModel, ConferenceStateModel } from '../../call-engine';
import { markTool, writeToolText } from '../../calls';
import { BaseView } from '../../components/view';
import { Event } from '../../core/mvc';
import type { ClickBursts } from './ClickBursts';
import type { MicrophoneHint } from './MicrophoneHint';
import { getToolsTooltipValue, type ToolFacts, type ToolId } from './toolTexts';

interface ToolsOptions {
  state: ConferenceStateModel;
  /** Of the media session. */
  conference: Conference;
  clicks: ClickBursts;
  hint: MicrophoneHint;
}

/** One of the bar's three lists. A tool shows the call's state, and changes it only through requests. */
export abstract class ToolsView extends BaseView<ConferenceModel, ToolsOptions> {
  /** In a small call the hint lies over the lists below the microphone. */
  @Event('mouseenter')
  hideHint(): void {
    this.options.hint.toggle(false);
  }

  @Event('mouseleave')
  showHint(): void {
    this.options.hint.toggle(true);
  }

  protected get state(): ConferenceStateModel {
    return this.options.state;
  }

  protected facts(): ToolFacts {
    return this.state.attributes;
  }

  protected textOf(tool: ToolId): string {
    return getToolsTooltipValue(tool, this.facts());
  }

  protected find(item: string): HTMLElement | null {
    return this.el.querySelector(`.conference-tools__item--${item}`);
  }

  /** Whoever works with the tools has seen the hint, unless it tells of a key that is held. */
  protected onChangeState(tool: ToolId, item: string = tool, isOn?: unknown): HTMLElement | null {
    const element = this.find(item);
    writeToolText(element, this.textOf(tool));
    if (isOn !== undefined) markTool(element, tool, Boolean(isOn));
    if (!this.state.get('tempMicrophoneEnabled')) this.options.hint.remove();
    return element;
  }
}
