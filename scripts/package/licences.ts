/*
 * Gathers one text with the licences of the project's dependencies and of all that these need in
 * turn. Each package folder contributes its own licence files; where it has none, a text is put
 * together from its package.json. A licence for which no text is at hand stops the work with an
 * error, so the result has no entry without one.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import project from '../../package.json';
import { packageFolders } from './copyPackages';

/** Debian keeps these texts on every system. */
const COMMON_LICENCES = ['Apache-2.0', 'MPL-2.0'];

/**
 * Keyed by the exact `license` value of a package.json; any other spelling finds nothing here and
 * ends in the error below.
 */
const SHORT_LICENCES: Record<string, string> = {
  ISC: `Permission to use, copy, modify, and/or distribute this software for any purpose with or without fee is hereby
granted, provided that the above copyright notice and this permission notice appear in all copies.

THE SOFTWARE IS PROVIDED "AS IS" AND THE AUTHOR DISCLAIMS ALL WARRANTIES WITH REGARD TO THIS SOFTWARE INCLUDING ALL
IMPLIED WARRANTIES OF MERCHANTABILITY AND FITNESS. IN NO EVENT SHALL THE AUTHOR BE LIABLE FOR ANY SPECIAL, DIRECT,
INDIRECT, OR CONSEQUENTIAL DAMAGES OR ANY DAMAGES WHATSOEVER RESULTING FROM LOSS OF USE, DATA OR PROFITS, WHETHER IN AN
ACTION OF CONTRACT, NEGLIGENCE OR OTHER TORTIOUS ACTION, ARISING OUT OF OR IN CONNECTION WITH THE USE OR PERFORMANCE OF
THIS SOFTWARE.`,
  MIT: `Permission is hereby granted, free of charge, to any person obtaining a copy of this software and associated
documentation files (the "Software"), to deal in the Software without restriction, including without limitation the
rights to use, copy, modify, merge, publish, distribute, sublicense, and/or sell copies of the Software, and to permit
persons to whom the Software is furnished to do so, subject to the following conditions:

The above copyright notice and this permission notice shall be included in all copies or substantial portions of the
Software.

THE SOFTWARE IS PROVIDED "AS IS", WITHOUT WARRANTY OF ANY KIND, EXPRESS OR IMPLIED, INCLUDING BUT NOT LIMITED TO THE
WARRANTIES OF MERCHANTABILITY, FITNESS FOR A PARTICULAR PURPOSE AND NONINFRINGEMENT. IN NO EVENT SHALL THE AUTHORS OR
COPYRIGHT HOLDERS BE LIABLE FOR ANY CLAIM, DAMAGES OR OTHER LIABILITY, WHETHER IN AN ACTION OF CONTRACT, TORT OR
OTHERWISE, ARISING FROM, OUT OF OR IN CONNECTION WITH THE SOFTWARE OR THE USE OR OTHER DEALINGS IN THE SOFTWARE.`,
};

interface PackageFile {
  name: string;
  version: string;
  license?: string;
  /**
   * The author may be plain text or an object, of which only the name is used.
   */
  author?: string | { name: string };
}

/** For a package that leaves the text out. The few that name their licence only in their read-me are under the MIT one. */
function textFor({ name, license = 'MIT', author = `the authors of ${name}` }: PackageFile): string {
  if (COMMON_LICENCES.includes(license)) return `${license}: see /usr/share/common-licenses/${license}`;
  const holder = typeof author === 'string' ? author : author.name;
  const text = SHORT_LICENCES[license];
  if (text) return `${license} License\n\nCopyright (c) ${holder}\n\n${text}`;
  throw new Error(`${name} is under ${license}, and brings no text of it.`);
}

/** The licences of all that is built into the program. Some packages lie in it whole, others in part. */
export function licenceTexts(): string {
  // Packages are told apart by folder, so two installed versions of one package get an entry each.
  const entries = packageFolders(Object.keys(project.dependencies)).map((folder) => {
    const facts: PackageFile = JSON.parse(readFileSync(join(folder, 'package.json'), 'utf8'));
    // A package may bring several such files, for instance LICENSE and NOTICE; all of them go into
    // its entry, and `textFor` is not asked.
    const own = readdirSync(folder)
      .filter((file) => /^(licen[cs]e|copying|notice)/i.test(file))
      .map((file) => readFileSync(join(folder, file), 'utf8').trim());
    const texts = own.length > 0 ? own : [textFor(facts)];
    return [`${facts.name} ${facts.version}`, ...texts].join('\n\n');
  });
  const heading = `${project.productName} is built with the packages below, each under its own licence.`;
  // Entries begin with name and version, so sorting makes their order independent of the order in
  // which dependencies were followed; the heading is added afterwards and stays first.
  return `${[heading, ...entries.sort()].join(`\n\n${'-'.repeat(80)}\n\n`)}\n`;
}
