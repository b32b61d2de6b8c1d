import { inspect } from 'node:util';
import { expect, test } from 'vitest';
import { maskSecrets } from './maskSecrets';

const json = JSON.stringify;

test.each([
  ['{"Authorization":"Bearer s3cret","Accept":"*/*"}', '{"Authorization":"***","Accept":"*/*"}'],
  ["{ 'access-token': 's3cret', code: 1 }", "{ 'access-token': '***', code: 1 }"],
  ['Cookie: a=s3cret; b="s3cret"\r\nHost: im.example', 'Cookie: ***\r\nHost: im.example'],
  [json('Set-Cookie: a=s3cret; Path=/\r\nAge: 1'), json('Set-Cookie: ***\r\nAge: 1')],
  [
    'GET https://im.example/a?refreshToken=s3cret&page=2 failed',
    'GET https://im.example/a?refreshToken=***&page=2 failed',
  ],
  ['nerlo-cordo://redirect?asc_key=s3cret&user=1', 'nerlo-cordo://redirect?asc_key=***&user=1'],
  ['/auth?redirect_uri=x%3Ftoken%3Ds3cret&a=1', '/auth?redirect_uri=x%3Ftoken%3D***&a=1'],
  ['{"url":"/a?token=","next":1}', '{"url":"/a?token=","next":1}'],
  ['load https://im.example/#join/s3cret failed', 'load https://im.example/#join/*** failed'],
  ['{"url":"/api/v2/link/s3cret"}', '{"url":"/api/v2/link/***"}'],
  ['GET /api/v2/room/info/s3cret?_=1 failed', 'GET /api/v2/room/info/*** failed'],
  ['{"target":"a@b.example","linkUrl":"s3cret"}', '{"target":"a@b.example","linkUrl":"***"}'],
  ['{"link":{"url":"s3cret","duration":0},"linkId":"s3cret","a":1}', '{"link":***,"linkId":"***","a":1}'],
  [json(json({ link: { update: { url: 's3cret' } }, a: 1 })), json('{"link":***,"a":1}')],
  ["{ link: { delete: 's3cret' }, a: 1 }", '{ link: ***, a: 1 }'],
  ['{"link":null,"linkId":null,"url":"/a"}', '{"link":null,"linkId":null,"url":"/a"}'],
  ['https://anna:s3cret@im.example/', 'https://anna:***@im.example/'],
  ['42["AUTH","s3cret"]', '42["AUTH","***"]'],
  ['42["AUTH",{"key":"s3}cret"},1]', '42["AUTH",***,1]'],
  [
    '{"password":123456,"tokens":["s3cret",{"a":"]"}],"ascKey":"s3cret"}',
    '{"password":***,"tokens":***,"ascKey":"***"}',
  ],
  ['{"password":"cut off s3cr', '{"password":"***"'],
  ['{"token":null,"hasPassword":false}', '{"token":null,"hasPassword":false}'],
  ['No window wrapper found for token "about.html"', 'No window wrapper found for token "about.html"'],
  ['Cookies event mediator has been initialized', 'Cookies event mediator has been initialized'],
])('%s', (line, expected) => {
  expect(maskSecrets(line)).toBe(expected);
  expect(maskSecrets(expected)).toBe(expected);
});

const printed = (value: unknown) => inspect(value, { breakLength: Infinity });

test.each(['s3"cret s3cret', "s3'cret", 's3cret\\"s3cret', `"s3'cret`, '{s3cret\ns3cret'])(
  'the password %j is gone at every depth of quoting, and its neighbours stay',
  (password) => {
    const forms = (value: string) => {
      const record = { login: 'anna', password: value, organization: 'acme' };
      return [json(record), json({ postData: json(record) }), json([json([json(record)])])];
    };
    expect(forms(password).map(maskSecrets)).toEqual(forms('***'));
    expect(maskSecrets(printed({ password, organization: 'acme' }))).toMatch(
      /^{ password: .\*\*\*., organization: 'acme' }$/,
    );
  },
);

test('no run of quotes, backslashes and delimiters in a password lets its tail or a later secret through', () => {
  const marks = ['', '"', "'", '`', '\\', ',', '}', ' '];
  const runs = marks.flatMap((a) => marks.flatMap((b) => marks.flatMap((c) => marks.map((d) => a + b + c + d))));
  const forms: ((record: object) => string)[] = [
    json,
    printed,
    (record) => json({ data: json(record) }),
    (record) => printed({ data: json(record) }),
    (record) => json({ text: printed(record) }),
  ];
  const lines = runs
    .flatMap((run) => [`s3${run}cret`, `s3${run}`])
    .flatMap((password) => forms.map((form) => `${form({ password, organization: 'acme' })} token: "cret"`));
  expect(lines.map(maskSecrets).filter((line) => line.includes('cret'))).toEqual([]);
});
