import $ from 'jquery';
import type { ComponentType } from 'react';
import { PhoneDialerView } from '../../calls';
import {
  CONTEXT_MENU_WIDTH,
  ContextMenuComponent,
  ContextMenuModel,
  INNER_OFFSETS,
} from '../../components/context-menu';
import { SearchComponent, SearchInputModel } from '../../components/controls/search';
import { BaseView, View } from '../../components/view';
import { type RequestHandle, UNTIL_ANSWERED, wasAborted } from '../../connection/rest';
import { loginUserManager } from '../../connection/session';
import { headerHits } from '../../contacts';
import { appStateManager } from '../../core/app-state';
import { APP_EVENTS, channel, eventBus, SOCKET_IS_BACK } from '../../core/bus';
import { config } from '../../core/config';
import { USER_TYPES } from '../../core/consts';
import { Event, noteChanges } from '../../core/mvc';
import { GroupSettingsModalLoader } from '../../groups';
import { AudioPlayer, GroupMediaAudioService } from '../../media';
import { MessageSearchStore, SearchDialogMessageInput } from '../../message-search';
import { HeaderProfileView } from '../../profile';
import { UserDetailService } from '../../records/users';
import { SettingsMainView } from '../../settings';
import { frameTexts } from '../frameTexts';
import { SidebarButton } from '../sidebar';
import template from './HeaderView.hbs';
import { isSuiteMenuOffered, type SuiteMenuItem, suiteMenuItems } from './suiteMenu';
import './HeaderView.css';

export interface HeaderOptions {
  activeTab?: string;
}

/** The top bar. It decides where each control goes and when it exists; the controls belong to their features. */
@View()
export class HeaderView extends BaseView<undefined, HeaderOptions> {
  declare activeTab?: string;
  declare nerloModules?: SuiteMenuItem[];
  /** It goes with the session, not with the header: another chat or section may be opened beneath it. */
  declare private groupModal?: GroupSettingsModalLoader;
  declare private userRequest?: RequestHandle;
  declare private stops: (() => void)[];

  initialize(): void {
    const finishSearch = () => this.handleCancelSearch();
    this.activeTab = this.options.activeTab;

    GroupMediaAudioService.init();
    channel('search-channel').reply(APP_EVENTS.HEADER_SEARCH_FINISH, finishSearch);
    const stopFollowingSearch = MessageSearchStore.subscribe(
      (search) => search.isInitialized,
      (isInitialized) => this.renderSearchField(isInitialized),
    );
    this.stops = [
      () => GroupMediaAudioService.destroy(),
      () => channel('search-channel').stopReplying(APP_EVENTS.HEADER_SEARCH_FINISH, finishSearch),
      stopFollowingSearch,
    ];
    this.listenTo(channel('search-channel'), APP_EVENTS.HEADER_INPUT_FOCUS, () => this.searchField?.takeKeyboard());
    this.listenTo(channel('app-channel'), APP_EVENTS.APP_NERLO_MODULES, this.handleGettingNerloModules);
    this.listenTo(appStateManager.state, 'change:featuresInfo', this.showTelephony);
    // Another device may have changed the profile or do-not-disturb while this one could not hear of it.
    this.listenTo(channel('socket-channel'), SOCKET_IS_BACK, this.getUserData);
    // The answer that is on its way may still know the list as it was, and would take the change back.
    this.listenTo(eventBus, APP_EVENTS.CHAT_MUTE_TOGGLED, () => {
      if (this.userRequest?.hasEnded === false) this.getUserData();
    });
  }

  prepareData(): object {
    return {
      appTitle: config.AppTitle,
      modulesLabel: frameTexts().t('suite-modules'),
      isGuest: loginUserManager.getUserType() === USER_TYPES.EXTERNAL,
    };
  }

  render(): this {
    const searched = this.searchField?.text;
    this.removeSubviews();
    // Emptied with the rest, the window of a running call would lose its buttons.
    const $call = this.$('#conference-small-mode').children().detach();
    this.$el.html(template(this.prepareData()));
    this.$('#conference-small-mode').append($call);
    this.renderSearchUsersField(searched);
    this.setSubview('profile', new HeaderProfileView({ el: this.$('.header-profile'), SettingsMainView }).render());
    this.renderDialer();
    this.renderAudioPlayer();
    this.getUserData();
    this.renderHamburger();
    // The module list usually arrives with the start-up requests, before there is a header to hear of it.
    this.handleGettingNerloModules();
    return this;
  }

  reset({ activeTab }: HeaderOptions): void {
    this.activeTab = activeTab;
    // Not every way to another section leads over its link. The new list knows nothing of the text.
    this.handleCancelSearch();
  }

  close(): this {
    this.release();
    return super.close();
  }

  remove(options?: unknown): this {
    this.release();
    return super.remove(options);
  }

  handleSearch(query: string): void {
    channel('search-channel').trigger(APP_EVENTS.HEADER_SEARCH_ALL, query);
  }

  cancelSearch(): void {
    channel('search-channel').trigger(APP_EVENTS.HEADER_SEARCH_CANCEL);
  }

  handleCancelSearch(): void {
    this.searchField?.handleSearchCancel();
  }

  @Event('click .js-create')
  handleCreate(event: JQuery.ClickEvent): void {
    event.preventDefault();
    if (!this.groupModal?.isRendered) this.groupModal = new GroupSettingsModalLoader({ isCreate: true }).open();
  }

  getNerloModules(): SuiteMenuItem[] | undefined {
    return suiteMenuItems();
  }

  handleGettingNerloModules(): void {
    this.nerloModules = this.getNerloModules();
    this.$('.header-menu').prop('hidden', !(isSuiteMenuOffered() && this.nerloModules?.length));
  }

  @Event('click .header-menu')
  handleShowOmbraMenu({ clientX, clientY }: JQuery.ClickEvent): void {
    if (!this.nerloModules?.length) return;
    this.removeSubview('modules');
    const model = new ContextMenuModel({
      items: this.nerloModules,
      $targetEl: this.$('.header-menu'),
      width: CONTEXT_MENU_WIDTH.MICRO,
      innerOffsets: INNER_OFFSETS.OMBRA_OFFSETS,
      cursorPosition: { clientX, clientY },
    });
    const menu = new ContextMenuComponent({ model });
    this.setSubview('modules', menu);
    $('#context-menu-wrapper').empty().append(menu.render().el);
  }

  getUserData(): void {
    const userId = loginUserManager.getUserId();
    if (!userId) return;
    this.userRequest?.abort();
    const news = noteChanges(loginUserManager.getUser());
    this.userRequest = UserDetailService.getUserDetail(
      userId,
      (user) => {
        // Somebody else may have signed in since the question.
        if (user?._id && user._id === loginUserManager.getUserId()) loginUserManager.setUser(news.over(user));
      },
      (failure) => {
        if (wasAborted(failure)) return;
        this.log.error(`It is not possible to request user data, error: ${failure.code ?? failure.status}`);
      },
      UNTIL_ANSWERED,
    );
    this.userRequest.then(news.stop, news.stop);
  }

  renderSearchUsersField(text?: string): void {
    const $area = this.$('.header-search');
    if ($area.length === 0) return;
    const model = new SearchInputModel({
      className: 'js-default-header-search',
      onSearch: (query: string) => this.handleSearch(query),
      onCancel: () => this.cancelSearch(),
      hits: headerHits,
    });
    // A redraw takes the keyboard from nobody, nor does a start that opens a chat again: its composer is about to have it.
    const takesFocus = document.activeElement === document.body && !appStateManager.isCurrentChat();
    const field = new SearchComponent({ model, takesFocus, text });
    this.setSubview('search', field);
    $area.append(field.el);
    field.render();
    this.renderSearchField(MessageSearchStore.getState().isInitialized);
  }

  /** While a chat is being searched, its own input takes the place of the global field. */
  renderSearchField(isSearchingChat: boolean): void {
    this.searchField?.$el.prop('hidden', isSearchingChat);
    if (isSearchingChat) this.renderSearchDialogMessageInput();
  }

  renderSearchDialogMessageInput(): void {
    this.mountIsland('search-dialog-message-input', '.header-search', SearchDialogMessageInput);
  }

  renderHamburger(): void {
    this.mountIsland('root', '#sidebar-button-container', SidebarButton);
  }

  renderAudioPlayer(): void {
    this.mountIsland('audio-player', '.header-audio', AudioPlayer);
  }

  private get searchField(): SearchComponent | undefined {
    return this.getSubview<SearchComponent>('search');
  }

  private renderDialer(): void {
    const $area = this.$('.header-dialer');
    if ($area.length === 0) return;
    this.showTelephony();
    this.setSubview('dialer', new PhoneDialerView({ el: $area }).render());
  }

  private showTelephony(): void {
    this.$('.header-dialer').toggleClass('header-dialer--off', !appStateManager.hasTelephony());
  }

  private mountIsland(name: string, selector: string, component: ComponentType): void {
    const container = this.$(selector)[0];
    if (container) this.addComponentSubview(name, { component, container });
  }

  private release(): void {
    this.userRequest?.abort();
    for (const stop of this.stops.splice(0)) stop();
  }
}
