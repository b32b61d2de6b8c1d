/*
 * Checks the name and extension taken from a messenger link, above all for names that are badly
 * escaped or try to choose a folder.
 */
import { expect, test } from 'vitest';
import { fileOfLink } from './fileOfLink';

const url = 'https://chat.example/webdav/%D0%B0%20b.png?v=1';

// In the fifth case the first percent sign, %FF and the lone %D1 begin no valid character and
// stay, while %20 and %D1%8F are decoded. An empty name falls back to the last part of the
// address.
test.each([
  ['report.final.pdf', 'report.final.pdf', 'pdf'],
  ['README', 'README', undefined],
  ['', 'а b.png', 'png'],
  ['100% a.pdf', '100% a.pdf', 'pdf'],
  ['100%%20%D1%8F%FF%D1.txt', '100% я%FF%D1.txt', 'txt'],
  ['%2541.txt', '%41.txt', 'txt'],
  ['../../x', 'x', undefined],
  ['..%2F..%5Cx.sh', 'x.sh', 'sh'],
  ['a%00%0Ab.txt', 'a b.txt', 'txt'],
  ['invoice%E2%80%AEgnp.exe', 'invoicegnp.exe', 'exe'],
  ['x/.%00.', 'download', undefined],
])('saves a file uploaded as "%s" under the name "%s"', (uploaded, name, extension) => {
  expect(fileOfLink(`${url}##isfile##${uploaded}`)).toEqual({ url, name, extension });
});
