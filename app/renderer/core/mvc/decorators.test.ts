/*
 * Checks the decorators on small Backbone classes: injected and attribute properties, event
 * bindings, model listeners and models kept in page storage. The classes are declared inside the
 * tests because decorators do their work, or throw, while a class is being defined.
 */
import Backbone from 'backbone';
import { describe, expect, test, vi } from 'vitest';
import { stageEachTest } from '../../testing';
import { config, setServerAddress } from '../config';
import { injector } from '../injector';
import { Attribute, Event, Inject, ListenToModel, Model, StoredModel, ViewChild } from '.';

const stage = stageEachTest();

// Backbone's constructor runs `initialize` before a subclass's own fields would be set up. A
// declaration that created a real field would then reset `title` to undefined and hide the
// accessor for `endpoint` on the prototype.
test('declared fields neither cover an injected service nor wipe what initialize set', () => {
  class Screen extends Backbone.View {
    @Inject('endpoint') endpoint!: string;
    title!: string;

    initialize() {
      this.title = 'set early';
    }
  }
  const screen = new Screen();
  // Set after the screen exists, so the right endpoint below proves that it is read at access
  // time.
  setServerAddress('https://im.example');

  expect(screen.title).toBe('set early');
  expect(screen.endpoint).toBe('https://im.example/api/v2');
  expect(screen.injector.get('config')).toBe(config);
  expect(screen.log).toBe(injector.get('log'));
  expect(() => {
    screen.endpoint = '';
  }).toThrow('Readonly:endpoint');
});

test('a subclass that binds an event anew leaves its base class as it was', () => {
  const pressed: string[] = [];
  class Base extends Backbone.View {
    @ViewChild('button') button!: JQuery;

    @Event('click button')
    close() {
      pressed.push('close');
    }

    render() {
      this.$el.html('<button></button>');
      return this;
    }
  }
  class Special extends Base {
    /**
     * The same event spec replaces the inherited entry, so a press calls `save` alone.
     */
    @Event('click button')
    save() {
      pressed.push('save');
    }
  }

  stage.show(new Base()).button.trigger('click');
  stage.show(new Special()).button.trigger('click');

  expect(pressed).toEqual(['close', 'save']);
});

test('a listener on a missing method fails when the class is defined', () => {
  // Applies the decorator by hand to an empty object standing for the prototype.
  expect(() => ListenToModel('change')({}, 'redraw')).toThrow('Couldnt find method:redraw');
});

test('an attribute property starts with the default and announces its changes', () => {
  @Model({ defaults: { volume: 5 } })
  class Player extends Backbone.Model {
    @Attribute volume!: number;
  }
  const player = new Player();
  const changed = vi.fn();
  player.on('change:volume', changed);

  // Reads 5 through the getter and stores 6 through the setter, which goes through the model's
  // `set` and so fires the change event.
  player.volume += 1;

  expect(player.get('volume')).toBe(6);
  expect(changed).toHaveBeenCalledOnce();
});

describe('a stored model', () => {
  @StoredModel({ name: 'ls_player', defaults: { volume: 5 } })
  class Player extends Backbone.Model {}

  test('finds again what another instance saved', () => {
    new Player().save({ volume: 9 });
    const player = new Player();
    player.fetch();
    expect(player.get('volume')).toBe(9);
  });

  test.each([
    ['nothing', null, /Record Not Found/],
    ['broken JSON', '{"volume', /JSON/],
  ])('keeps its defaults and reports an error when the key holds %s', (_what, stored, message) => {
    // For the null case nothing is written, so the key is absent.
    if (stored) localStorage.setItem('ls_player', stored);
    const player = new Player();
    const [error, synced] = [vi.fn(), vi.fn()];
    player.on('sync', synced);

    player.fetch({ error });

    // Backbone passes the model to the error callback first, so the message is the second
    // argument.
    expect(error.mock.calls[0]?.[1]).toMatch(message);
    expect(synced).not.toHaveBeenCalled();
    expect(player.get('volume')).toBe(5);
  });
});
