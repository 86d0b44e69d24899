/** The big operators by command. Displayed, they are large and have their limits over and under them. */
export const bigOperatorSigns: Readonly<Record<string, string>> = {
  "\\sum": "∑",
  "\\prod": "∏",
  "\\coprod": "∐",
  "\\bigcup": "⋃",
  "\\bigcap": "⋂",
  "\\bigvee": "⋁",
  "\\bigwedge": "⋀",
  "\\bigoplus": "⨁",
  "\\bigotimes": "⨂",
  "\\bigodot": "⨀",
  "\\biguplus": "⨄",
  "\\bigsqcup": "⨆",
};
