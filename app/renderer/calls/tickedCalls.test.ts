import Backbone from 'backbone';
import { expect, test } from 'vitest';
import { pageReload } from '../core/connectivity';
import { CallHistoryChatModel } from '../records/calls';
import { stageEachTest, watchReload } from '../testing';
import { CallHistoryToolsView } from './history/CallHistoryToolsView';
import { ConferenceHistoryItemModel } from './history/ConferenceHistoryItemModel';
import { manyCalls, showCalls } from './testing/sampleCalls';

const stage = stageEachTest();

function tickInList(): Element {
  const { view, remove } = showCalls(stage.page, manyCalls(2));
  stage.onClose(remove);
  view.$('.js-select-all [type="checkbox"]').trigger('click');
  return view.$('.js-selected-close')[0] as Element;
}

function tickInChat(): Element {
  const collection = new Backbone.Collection<ConferenceHistoryItemModel>();
  const tools = stage.show(new CallHistoryToolsView({ collection, chat: new CallHistoryChatModel() }));
  collection.add(new ConferenceHistoryItemModel({ _id: 'a' }));
  return tools.$('.js-cancel')[0] as Element;
}

test.each([
  ['the list', tickInList],
  ["a chat's history", tickInChat],
])("the page's reload waits for the calls that are ticked in %s", async (_name, tick) => {
  const reload = watchReload();
  const end = tick() as HTMLElement;
  pageReload.request();
  expect(reload).not.toHaveBeenCalled();
  end.click();
  await expect.poll(() => reload.mock.calls).toHaveLength(1);
});
