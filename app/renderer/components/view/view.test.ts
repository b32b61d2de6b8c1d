import Backbone from 'backbone';
import { expect, test, vi } from 'vitest';
import { Event, ListenToCollection, ListenToModel } from '../../core/mvc';
import { stageEachTest } from '../../testing';
import { SubviewStore } from '../islands';
import { BaseView, Template, View } from '.';

const stage = stageEachTest();
const islandCount = () => SubviewStore.getState().subviews.size;
const child = () => ({ remove: vi.fn() });

@View({ tagName: 'section', className: 'card' })
class Card extends BaseView<Backbone.Model, { heard?: (what: string) => void }> {
  declare template: () => string;

  @ListenToModel('change:name')
  onRename(): void {
    this.options.heard?.('rename');
  }

  @ListenToCollection('add')
  onAdd(): void {
    this.options.heard?.('add');
  }

  @Event('click')
  onClick(): void {
    this.options.heard?.('click');
  }

  @Template(() => '<div data-view="badge"></div>')
  render(): this {
    this.$el.html(this.template());
    return this;
  }
}

@View()
class FancyCard extends Card {}

test.each([BaseView, Card])('removing a %o takes its children and islands along and tells so once', (ViewClass) => {
  const view = stage.show(new ViewClass());
  const kept = child();
  const onRemove = vi.fn();
  view.setSubview('plain', {});
  view.setSubview('kept', kept);
  view.addComponentSubview('island', { component: () => null, container: view.el });
  view.addComponentSubview('island', { component: () => null, container: view.el });
  view.on('remove', onRemove);
  expect(islandCount()).toBe(1);

  view.remove({ why: 'done' });
  view.remove();

  expect(kept.remove.mock.calls).toEqual([[{ why: 'done' }]]);
  expect(onRemove.mock.calls).toEqual([[view, { why: 'done' }]]);
  expect([islandCount(), view.el.isConnected]).toEqual([0, false]);
});

test.each([BaseView, Card])('closing a %o empties it in place without "remove"', (ViewClass) => {
  const view = stage.show(new ViewClass());
  const onRemove = vi.fn();
  view.$el.append('<p>');
  view.addComponentSubview('island', { component: () => null, container: view.el });
  view.on('remove', onRemove).close();

  expect([view.el.isConnected, view.el.innerHTML, islandCount()]).toEqual([true, '', 0]);
  expect(onRemove).not.toHaveBeenCalled();
});

test('a name that is given again forgets the earlier child without removing it', () => {
  const view = new BaseView();
  const [earlier, later] = [child(), child()];
  view.setSubview('row', earlier);
  view.setSubview('row', later);
  view.removeSubview('row');

  expect([earlier.remove.mock.calls, later.remove.mock.calls, view.getSubview('row')]).toEqual([[], [[]], undefined]);
});

test('a list of children knows no names, and is removed with the view', () => {
  const view = new Card();
  const row = child();
  view.subviews = [];
  view.setSubview('row', row);
  view.removeSubview('row');
  expect([view.getSubview('row'), row.remove.mock.calls]).toEqual([undefined, []]);

  view.remove();
  expect(row.remove).toHaveBeenCalledOnce();
});

test('two views of one class keep their children apart', () => {
  const [one, other] = [new Card(), new Card()];
  const kept = child();
  other.registerSubview('badge', kept);
  one.registerSubview('badge', child());
  one.remove();
  expect([other.getSubview('badge'), kept.remove.mock.calls]).toEqual([kept, []]);
});

test.each([Card, FancyCard])('%o hears each declared event once, and none after its removal', (ViewClass) => {
  const heard = vi.fn();
  const [model, collection] = [new Backbone.Model(), new Backbone.Collection()];
  const view = new ViewClass({ model, collection, heard });
  const raiseAll = () => {
    model.trigger('change:name');
    collection.add({});
    view.el.click();
  };
  raiseAll();
  view.remove();
  raiseAll();
  expect(heard.mock.calls.flat()).toEqual(['rename', 'add', 'click']);
});

test('a child replaces its placeholder, and later renders where it stands', () => {
  const card = new Card().render();
  const badge = new BaseView({ tagName: 'b' });
  const render = vi.spyOn(badge, 'render');
  card.registerSubview('badge', badge);
  card.renderSubview('badge');
  card.renderSubview('badge', 3);

  expect(card.el.outerHTML).toBe('<section class="card"><b></b></section>');
  expect(render.mock.calls).toEqual([[], [3]]);
  expect(() => card.renderSubview('missing')).toThrow("View Card doesn't have subview: missing");
});

test('a child still hears its clicks, once, after its parent has rendered again', () => {
  const heard = vi.fn();
  const parent = stage.show(new Card());
  const badge = new Card({ heard });
  parent.registerSubview('badge', badge);
  for (let round = 0; round < 2; round++) {
    parent.render().renderSubview('badge');
    badge.el.click();
  }
  expect(heard.mock.calls).toEqual([['click'], ['click']]);
});

test('a plain framework view gets the plumbing too, and a class name that depends on its initialize', () => {
  @View({
    className(this: Plain) {
      return `plain ${this.look}`;
    },
  })
  class Plain extends Backbone.View {
    declare look: string;
    declare registerSubview: BaseView['registerSubview'];

    initialize(): void {
      this.look = 'dark';
    }
  }
  const view = new Plain();
  const row = child();
  view.registerSubview('row', row);
  view.remove();

  expect(view.el.className).toBe('plain dark');
  expect(row.remove).toHaveBeenCalledOnce();
});

test('a second template under one name is refused', () => {
  expect(() => Template(() => '')(Object.getPrototypeOf(Card.prototype))).toThrow(
    'Template prop: template is already already exist',
  );
});
