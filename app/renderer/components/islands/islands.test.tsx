import { page } from '@vitest/browser/context';
import Backbone from 'backbone';
import { type ReactNode, useEffect } from 'react';
import { flushSync } from 'react-dom';
import { createRoot } from 'react-dom/client';
import { afterEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import {
  addComponentSubview,
  ButtonGroupContext,
  ComposeChildren,
  createStrictContext,
  ErrorBoundary,
  prepareComponentTree,
  removeComponentSubview,
  useChannelEvent,
  useControlledState,
  useEvent,
  useEventCallback,
  useMvcCollection,
  useMvcGlobalEvent,
  useMvcModel,
  useNestedProps,
  useStrictContext,
} from '.';

afterEach(() => vi.restoreAllMocks());

const silenceErrors = () => vi.spyOn(console, 'error').mockImplementation(() => {});

function addPlace(): HTMLElement {
  const place = document.body.appendChild(document.createElement('div'));
  onTestFinished(() => place.remove());
  return place;
}

function Broken(): ReactNode {
  throw new Error('no data');
}

function Probe<Input, Result>(props: { use: (input: Input) => Result; input: Input; results?: Result[] }) {
  const { use: useHook, input, results } = props;
  const result = useHook(input);
  results?.push(result);
  return null;
}

const Name = createStrictContext<string>();
const Greeting = () => useStrictContext(Name);
const Button = (props: { size?: string; className?: string }) => JSON.stringify(useNestedProps(props));

describe('the component tree', () => {
  async function mountTree(component: () => ReactNode = () => null) {
    const { componentRoot, renderComponentTree } = prepareComponentTree({ container: addPlace(), component });
    onTestFinished(() => componentRoot.unmount());
    await renderComponentTree();
  }

  function addIsland(component: () => ReactNode, container = addPlace()): string {
    const key = addComponentSubview({ component, container });
    onTestFinished(() => removeComponentSubview(key));
    return key;
  }

  test('reports being mounted only after its first effects', async () => {
    const effect = vi.fn();
    await mountTree(() => <Probe use={useEffect} input={() => void effect()} />);
    expect(effect).toHaveBeenCalledOnce();
  });

  test('fails to mount, instead of waiting for ever, when the frame throws', async () => {
    silenceErrors();
    await expect(mountTree(Broken)).rejects.toThrow('no data');
  });

  test('logs an island that throws and keeps the others', async () => {
    const logged = silenceErrors();
    await mountTree();
    addIsland(() => 'neighbour');
    addIsland(Broken);

    await expect.element(page.getByText('neighbour')).toBeVisible();
    expect(logged.mock.calls).toEqual([['[Broken] Failed to render', new Error('no data'), expect.any(String)]]);
  });

  test('survives the closing of an island whose container a view has emptied', async () => {
    const logged = silenceErrors();
    await mountTree(() => 'frame');
    const container = addPlace();
    const key = addIsland(() => <p>doomed</p>, container);
    await expect.element(page.getByText('doomed')).toBeVisible();

    container.replaceChildren();
    removeComponentSubview(key);
    addIsland(() => 'later', container);

    await expect.element(page.getByText('later')).toBeVisible();
    await expect.element(page.getByText('frame')).toBeVisible();
    expect(logged).not.toHaveBeenCalled();
  });

  test('lets an island measure itself in its first commit', async () => {
    await mountTree();
    const widths: unknown[] = [];
    addIsland(() => <div ref={(box) => void widths.push(box?.offsetWidth)} style={{ width: 40 }} />);
    await expect.poll(() => widths).toEqual([40]);
  });
});

describe('hooks', () => {
  function mount() {
    const place = addPlace();
    const root = createRoot(place);
    onTestFinished(() => flushSync(() => root.unmount()));
    return { place, render: (content: ReactNode) => flushSync(() => root.render(content)) };
  }

  function mountHook<Props, Result>(useHook: (props: Props) => Result, props: Props) {
    const { render } = mount();
    const results: Result[] = [];
    const update = (input: Props) => render(<Probe use={useHook} input={input} results={results} />);
    update(props);
    return { results, update, latest: () => results.at(-1) as Result };
  }

  const change = (step: () => unknown) => flushSync(() => void step());

  test.each([
    { listenType: 'on', expected: 2 },
    { listenType: 'once', expected: 1 },
  ] as const)('useMvcModel follows only its own event ($listenType)', ({ listenType, expected }) => {
    const model = new Backbone.Model({ reactions: 0, text: 'old' });
    const hook = mountHook(useMvcModel, { model, event: 'change:reactions', listenType });
    change(() => model.set('reactions', 1));
    change(() => model.set('reactions', 2));
    change(() => model.set('text', 'new'));
    expect(hook.latest().modelData).toEqual({ reactions: expected, text: 'old' });
  });

  test('useMvcModel shows another model at once and lets go of the old one', () => {
    const anna = new Backbone.Model({ name: 'Anna' });
    const ben = Object.assign(new Backbone.Model(), { toComponentJSON: () => ({ name: 'Ben' }) });
    const hook = mountHook(useMvcModel, { model: anna, event: 'change', useComponentJSON: true });
    hook.update({ model: ben, event: 'change', useComponentJSON: true });
    change(() => anna.set('name', 'Anne'));
    expect(hook.results.map(({ modelData }) => modelData.name)).toEqual(['Anna', 'Ben']);
  });

  test('useMvcCollection mirrors the records', () => {
    const collection = new Backbone.Collection([{ id: 1 }]);
    const hook = mountHook(useMvcCollection, { collection, event: 'update' });
    change(() => collection.add({ id: 2 }));
    expect(hook.latest().collectionData).toEqual([{ id: 1 }, { id: 2 }]);
  });

  test('the event hooks give nothing at first, then the latest first argument', () => {
    const global = mountHook(useMvcGlobalEvent<typeof APP_EVENTS.GO_TO_MESSAGE>, { event: APP_EVENTS.GO_TO_MESSAGE });
    const named = mountHook(useChannelEvent<'calls-channel', typeof APP_EVENTS.CALL_UPDATE_ITEM>, {
      channel: 'calls-channel',
      event: APP_EVENTS.CALL_UPDATE_ITEM,
    });
    change(() => eventBus.trigger(APP_EVENTS.GO_TO_MESSAGE, 'first').trigger(APP_EVENTS.GO_TO_MESSAGE, 'second', true));
    expect([global.latest(), named.latest()]).toEqual([{ payload: 'second' }, {}]);

    change(() => channel('calls-channel').trigger(APP_EVENTS.CALL_UPDATE_ITEM, '3-team'));
    expect(named.latest()).toEqual({ payload: '3-team' });
  });

  test.each([useEvent, useEventCallback])('%o stays the same function and calls the latest callback', (useStable) => {
    const hook = mountHook((text: string) => useStable(() => text), 'old' as string);
    hook.update('new');
    expect(hook.latest()).toBe(hook.results[0]);
    expect(hook.latest()()).toBe('new');
  });

  test('useControlledState holds the value only while the owner gives none', () => {
    const logged = silenceErrors();
    const onChange = vi.fn();
    const hook = mountHook<string | undefined, ReturnType<typeof useControlledState<string>>>(
      (value) => useControlledState(value, 'default', onChange),
      'given',
    );
    change(() => hook.latest()[1]('given'));
    change(() => hook.latest()[1]('wish'));
    expect(hook.latest()[0]).toBe('given');
    expect(onChange.mock.calls).toEqual([['wish']]);

    hook.update(undefined);
    expect(hook.latest()[0]).toBe('default');
    change(() => hook.latest()[1]('own', ['arguments']));
    expect(hook.latest()[0]).toBe('own');
    expect(onChange).toHaveBeenLastCalledWith('arguments');
    expect(logged.mock.calls).toEqual([['A component tried to switch from controlled to uncontrolled']]);
  });

  test('ComposeChildren nests providers, and a strict context fails without its own', () => {
    silenceErrors();
    const onError = vi.fn();
    const { place, render } = mount();
    render(
      <>
        <ComposeChildren>
          <Name value="outer" />
          {false}
          <Name value="inner" />
          <Greeting />
        </ComposeChildren>
        <ErrorBoundary name="test" onError={onError}>
          <Greeting />
        </ErrorBoundary>
      </>,
    );
    expect(place.textContent).toBe('inner');
    expect(onError).toHaveBeenCalledWith(new Error('Strict context not passed'));
  });

  test("useNestedProps fills in from the group, and the button's own values win", () => {
    const { place, render } = mount();
    render(
      <ButtonGroupContext value={{ size: 'small', color: 'red', className: 'group' }}>
        <Button size="large" className="own" />
      </ButtonGroupContext>,
    );
    expect(JSON.parse(place.textContent ?? '')).toEqual({ size: 'large', color: 'red', className: 'own group' });
  });
});
